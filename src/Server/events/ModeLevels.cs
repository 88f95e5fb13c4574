namespace Server;

/// <summary>What the levels of a special mode pay. The game reads more from the same file.</summary>
[Folder("modes/levels")]
public sealed class ModeLevels : ContentRecord
{
    public GameModeType mode = GameModeType.Classic;

    /// <summary>
    /// The mode opens with that stage of the first chapter, counted from 1; 0 for from the beginning.
    /// </summary>
    public int fromStage;
    public List<ModeLevel> rows = [];
}

public sealed class ModeLevel
{
    public int level = 1;
    public List<StageReward> clearRewards = [];
}
