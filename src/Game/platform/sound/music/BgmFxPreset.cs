namespace Audio.BGM;

/// <summary>How the music sounds for a while: muffled, far away or softer.</summary>
public struct BgmFxPreset()
{
    /// <summary>The kinds of reverb: none, that of a hangar, or one with the levels below.</summary>
    public const int NoHall = 0,
        Hangar = 11,
        OwnLevels = 27;

    public bool useLowPass;
    public float lowPassCutoff = 22000;
    public int reverbPreset;

    /// <summary>In hundredths of a decibel.</summary>
    public float dryLevelMb;
    public float reverbLevelMb = -10000;

    /// <summary>Counts for the music alone; effects keep their volume.</summary>
    public float volumeMultiplier = 1;
    public float defaultFadeDuration = 0.5f;

    public static BgmFxPreset Normal => new();
    public static BgmFxPreset DefaultLowHp => new() { useLowPass = true, lowPassCutoff = 800 };
    public static BgmFxPreset DefaultDeathReverb =>
        new()
        {
            useLowPass = true,
            lowPassCutoff = 600,
            reverbPreset = Hangar,
            reverbLevelMb = 200,
            volumeMultiplier = 0.55f,
            defaultFadeDuration = 0.6f,
        };
    public static BgmFxPreset DefaultVictoryOutro => new() { volumeMultiplier = 0.85f, defaultFadeDuration = 1 };
    public static BgmFxPreset DefaultPause =>
        new()
        {
            useLowPass = true,
            lowPassCutoff = 1500,
            volumeMultiplier = 0.4f,
            defaultFadeDuration = 0.25f,
        };
}

public enum BgmFxPresetId
{
    None = 0,
    Normal = 1,
    LowHp = 2,
    DeathReverb = 3,
    VictoryOutro = 4,
    Pause = 5,
}
