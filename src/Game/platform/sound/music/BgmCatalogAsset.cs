/*
 * Answers two questions of BgmDirector: which clip belongs to a state of the music, and which
 * filter preset belongs to a preset id. For a clip, GetEntry asks ClipOf, which goes on to
 * TracksOf where the stage matters, and wraps the result with the default fades. A missing clip
 * becomes the empty entry, on which the director starts nothing new. Presets come from this record
 * or from the built-in ones, depending on overrideFxPresets.
 */
using Engine;

namespace Audio.BGM;

/// <summary>The music tracks of the game. In a state without a track the last one goes on.</summary>
[Folder("audio/music")]
public sealed class BgmCatalogAsset : ContentRecord, IBgmCatalog, IChecked
{
    /// <summary>
    /// In seconds. Every entry from GetEntry carries both, but a FadeOverride in the context
    /// replaces them when the director starts the track.
    /// </summary>
    public float defaultFadeIn = 1,
        defaultFadeOut = 1;

    /// <summary>
    /// A null here means that the state starts no music, except that gameOverBGM and hazelRoomBGM
    /// fall back to victoryOutroBGM. hiddenMineDungeonBGM has no state of its own and is reached
    /// through the stage StoneDaily.
    /// </summary>
    public SoundClip? titleBGM,
        campBGM,
        tutorialBGM,
        shopBGM,
        blessingBGM,
        potRoomBGM,
        hazelRoomBGM,
        treasureBoxBGM,
        blessRearrangeBGM,
        victoryOutroBGM,
        gameOverBGM,
        goldenGhoulDungeonBGM,
        stardustDungeonBGM,
        borderBlockadeBGM,
        hiddenMineDungeonBGM,
        waveDungeonBGM,
        icePuzzleBGM,
        sokobanBGM;

    // One for each stage of the campaign, as listed in TracksOf. A stage without a track for its boss plays on.
    public SoundClip? combatBGM_Prison,
        combatBGM_Sewer,
        combatBGM_Library,
        combatBGM_Kitchen,
        combatBGM_Training,
        combatBGM_Harbor,
        combatBGM_ClockTower,
        combatBGM_Garden,
        combatBGM_ForbiddenForest,
        combatBGM_Cethedral,
        combatBGM_DesolateMausoleum,
        combatBGM_WhiteNightSnowfield,
        combatBGM_RedCanyon,
        combatBGM_FadedRoyalCapital,
        combatBGM_Gate;
    /// <summary>
    /// Where one of these is null, ClipOf gives the combat clip of the same stage.
    /// </summary>
    public SoundClip? bossBGM_Prison,
        bossBGM_Sewer,
        bossBGM_Library,
        bossBGM_Kitchen,
        bossBGM_Training,
        bossBGM_Harbor,
        bossBGM_ClockTower,
        bossBGM_Garden,
        bossBGM_ForbiddenForest,
        bossBGM_Cethedral,
        bossBGM_DesolateMausoleum,
        bossBGM_WhiteNightSnowfield,
        bossBGM_RedCanyon,
        bossBGM_FadedRoyalCapital,
        bossBGM_Gate;

    /// <summary>Whether the presets below replace the built-in ones.</summary>
    public bool overrideFxPresets;
    /// <summary>
    /// Read by GetFxPreset only while overrideFxPresets is set. Each starts as its built-in preset,
    /// so setting the flag alone changes no sound.
    /// </summary>
    public BgmFxPreset normalPreset = BgmFxPreset.Normal,
        lowHpPreset = BgmFxPreset.DefaultLowHp,
        deathReverbPreset = BgmFxPreset.DefaultDeathReverb,
        victoryOutroPreset = BgmFxPreset.DefaultVictoryOutro,
        pausePreset = BgmFxPreset.DefaultPause;

    /// <summary>
    /// The director also uses this when it lets music rise again that a scene had faded out.
    /// </summary>
    public float DefaultFadeIn => defaultFadeIn;
    /// <summary>
    /// Stands in for an entry's own fade-out when that is not above 0.
    /// </summary>
    public float DefaultFadeOut => defaultFadeOut;

    /// <summary>
    /// Of the context only the stage counts here; the director itself handles the room, the fade
    /// override and the forced restart.
    /// </summary>
    public BgmEntry GetEntry(BgmState state, BgmContext context) =>
        ClipOf(state, context.StageType) is { } clip
            ? new(clip, 1, true, defaultFadeIn, defaultFadeOut)
            : BgmEntry.Empty;

    /// <summary>
    /// Never fails on an id without a case: both branches end in the normal preset, which is also
    /// how the built-in branch serves BgmFxPresetId.Normal.
    /// </summary>
    public BgmFxPreset GetFxPreset(BgmFxPresetId id) =>
        overrideFxPresets
            ? id switch
            {
                BgmFxPresetId.Normal => normalPreset,
                BgmFxPresetId.LowHp => lowHpPreset,
                BgmFxPresetId.DeathReverb => deathReverbPreset,
                BgmFxPresetId.VictoryOutro => victoryOutroPreset,
                BgmFxPresetId.Pause => pausePreset,
                _ => BgmFxPreset.Normal,
            }
            : id switch
            {
                BgmFxPresetId.LowHp => BgmFxPreset.DefaultLowHp,
                BgmFxPresetId.DeathReverb => BgmFxPreset.DefaultDeathReverb,
                BgmFxPresetId.VictoryOutro => BgmFxPreset.DefaultVictoryOutro,
                BgmFxPresetId.Pause => BgmFxPreset.DefaultPause,
                _ => BgmFxPreset.Normal,
            };

    /// <summary>
    /// Checks the presets even while overrideFxPresets is off. The numbers in the message are
    /// written out by hand, so they must change together with the allowed constants.
    /// </summary>
    public void Check(ContentCheck check)
    {
        // A preset added to the record is checked only if it is listed here too.
        foreach (
            BgmFxPreset preset in (ReadOnlySpan<BgmFxPreset>)
                [normalPreset, lowHpPreset, deathReverbPreset, victoryOutroPreset, pausePreset]
        )
            if (preset.reverbPreset is not (BgmFxPreset.NoHall or BgmFxPreset.Hangar or BgmFxPreset.OwnLevels))
                check.Mistake($"reverbPreset: expected 0, 11 or 27, found {preset.reverbPreset}");
    }

    /// <summary>
    /// The case for StoneDaily must stand before the general one for bosses, which would otherwise
    /// fall back to hiddenMineDungeonBGM; null instead starts nothing. Other stages do fall back:
    /// StageBoss in GoldenGhoul finds no boss track in TracksOf and gives goldenGhoulDungeonBGM. A
    /// stage unknown to TracksOf gives null for fight and boss alike.
    /// </summary>
    SoundClip? ClipOf(BgmState state, StageType stage) =>
        state switch
        {
            BgmState.Title => titleBGM,
            BgmState.Camp => campBGM,
            BgmState.Tutorial => tutorialBGM,
            BgmState.StageCombat or BgmState.StageOther => TracksOf(stage).Combat,
            // The mine has only the track of its floors.
            BgmState.StageBoss when stage == StageType.StoneDaily => null,
            BgmState.StageBoss => TracksOf(stage).Boss ?? TracksOf(stage).Combat,
            BgmState.StageShop => shopBGM,
            BgmState.StageBlessing => blessingBGM,
            BgmState.StagePot => potRoomBGM,
            BgmState.StageTreasureBox => treasureBoxBGM,
            BgmState.StageBlessRearrange => blessRearrangeBGM,
            BgmState.StageGoldenGhoul => goldenGhoulDungeonBGM,
            BgmState.StageStardust => stardustDungeonBGM,
            BgmState.StageBorderBlockade => borderBlockadeBGM,
            BgmState.StageWave => waveDungeonBGM,
            BgmState.StageIcePuzzle => icePuzzleBGM,
            BgmState.StageSokoban => sokobanBGM,
            BgmState.GameOver => gameOverBGM ?? victoryOutroBGM,
            BgmState.VictoryOutro => victoryOutroBGM,
            BgmState.HazelRoom => hazelRoomBGM ?? victoryOutroBGM,
            _ => null,
        };

    (SoundClip? Combat, SoundClip? Boss) TracksOf(StageType stage) =>
        stage switch
        {
            StageType.Prison => (combatBGM_Prison, bossBGM_Prison),
            StageType.Sewer => (combatBGM_Sewer, bossBGM_Sewer),
            StageType.Library => (combatBGM_Library, bossBGM_Library),
            StageType.Kitchen => (combatBGM_Kitchen, bossBGM_Kitchen),
            StageType.Training => (combatBGM_Training, bossBGM_Training),
            StageType.Harbor => (combatBGM_Harbor, bossBGM_Harbor),
            StageType.ClockTower => (combatBGM_ClockTower, bossBGM_ClockTower),
            StageType.Garden => (combatBGM_Garden, bossBGM_Garden),
            StageType.ForbiddenForest => (combatBGM_ForbiddenForest, bossBGM_ForbiddenForest),
            StageType.Cethedral => (combatBGM_Cethedral, bossBGM_Cethedral),
            StageType.DesolateMausoleum => (combatBGM_DesolateMausoleum, bossBGM_DesolateMausoleum),
            StageType.WhiteNightSnowfield => (combatBGM_WhiteNightSnowfield, bossBGM_WhiteNightSnowfield),
            StageType.RedCanyon => (combatBGM_RedCanyon, bossBGM_RedCanyon),
            StageType.FadedRoyalCapital => (combatBGM_FadedRoyalCapital, bossBGM_FadedRoyalCapital),
            StageType.Gate => (combatBGM_Gate, bossBGM_Gate),
            StageType.GoldenGhoul => (goldenGhoulDungeonBGM, null),
            StageType.Stardust => (stardustDungeonBGM, null),
            StageType.StoneDaily => (hiddenMineDungeonBGM, null),
            _ => (null, null),
        };
}
