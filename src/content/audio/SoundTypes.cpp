/*
 * Gives the enumerator names of the two enums by which callers can ask KivAudio for effects and
 * tunes. The overloads of PlaySound and PlayMusic that take them cast the value to int, and that
 * number is the key into the lookup tables of AudioData, so an enumerator is of use only as long
 * as its value agrees with the number of its record.
 */
#include "content/audio/SoundTypes.hpp"
#include "engine/core/Record.hpp"

// The list is not sorted by group: CardHeroic stands far from CardLegendary, and
// MusicVictoryLoopActual stands between Music_5 and Music_6, so no name's place should be reckoned
// from that of a related one. The number 0 is treated differently by the two players: PlayMusic
// ignores it, while PlaySound looks it up like any other and also falls back to it for unknown
// sounds.
KV_ENUM(eSoundFXType, None, HeartExplode, UltReady, ConvictDeath, PogoAttackJump, SquireAttack,
        EngineDoorOpen, EngineDoorClose, EngineSupernova, DummyDeath, TakeDamageDummy, EngineBurningLoop,
        HeroPreUltimate, GryphonDeath, WindcutterDeath, SwordHit, ClubHit, PunchHit, BowShoot, ArrowHit,
        CannonShoot, MagicShoot, MagicHit, ShieldHit, Explosion, ExplosionSmall, Fireball, Freeze, Heal, Stun,
        Poison, BuffUp, DebuffDown, SpellCast, UnitDeploy, UnitHurt, UnitDeath, BaseHit, BaseDestroyed,
        UI_Team_Button, UI_Ability_Button, UI_Click, UI_Click_Positive, UI_Click_Negative, UI_MenuTroopSelect,
        UI_SwipeHorizontal, UI_SwipeQuick, UI_SwipeVertical, UI_Sheath, UI_SheathOnly, UI_PlayButtonFanfare,
        UI_StoreSelect, UI_ButtonCoins, UI_ButtonShards, UI_ButtonClose, UI_ButtonSpendGold,
        UI_ButtonSpendShards, UI_ButtonSheathWind, UI_ButtonSheathWhoosh, UI_ButtonSheathRing,
        UI_ButtonPositive, UI_ButtonNegative, UI_ButtonSheathSnare, UI_ButtonHome, UI_MenuNochest,
        ChestCollect, UI_Fight, UI_Ready, UI_FinalCountDown, UI_LevelupFanfare, VsScreenPlayer_1,
        VsScreenPlayer_2, GoldShardCollectShimmer, StatIncreaseTicker, StatContainerScrape, LevelupBurst,
        StatFinalTicker, ChestCardBurst, CardCommon, CardRare, CardEpic, CardLegendary, HeroSpawn,
        EngineSettle, ChestOpenLoop, PlayerLevelFill, PlayerLevelupExplosion, ArenaUnlockSound,
        ArenaUnlockFanfare, ChestLegendaryOpen, ChestMagicOpen, ChestHeroOpen, ChestGoddessOpen, MatchCrown,
        RewardChest, ChestUnlockFanfare, FingerTap, TextTypeSound, UIUnitLocked, TimesUp, CardTick_1,
        CardTick_2, CardTick_3, CardTick_4, CardTick_5, CardTick_6, CardTick_7, CardTick_8,
        CardLevelupAvailable, ExtraManaBell, CardCollectLoop, StarCollect, EmoteBubble, PlayerLevelTick,
        BountyChestReward, GentleLongWhoosh, GentleShortWhoosh, CardRarityEpicBurst, CardRarityLegendaryBurst,
        BubbleLevelTick, CardRarityHeroicBurst, CardHeroic, SPCollect, FinalShimmer, CardHeroReveal,
        TroopButtonReady, UIDeckScroll, UI_ArenaSwipe, SecretEggKnock, SecretEggCrack, SecretFound)
KV_ENUM(eMusicType, None, VictoryFanFare, DefeatLoop, battle_bgm, LoadingScreen, battle_start, MusicMainMenu,
        LevelupFanfare, DrawLoop, MusicOvertime, Music_0, Music_1, Music_2, Music_3, Music_4, Music_5,
        MusicVictoryLoopActual, Music_6, Music_7)
