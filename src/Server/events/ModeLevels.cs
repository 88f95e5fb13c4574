using Engine;

namespace Server;

/// <summary>What the levels of a special mode pay. The game reads more from the same file.</summary>
[Folder("modes/levels")]
public sealed class ModeLevels : ContentRecord
{
    public GameModeType mode = GameModeType.Classic;
    public List<ModeLevel> rows = [];
}

public sealed class ModeLevel
{
    public int level = 1;
    public List<StageReward> clearRewards = [];
}
