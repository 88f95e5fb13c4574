using Engine;

/// <summary>The curses that a hero carries in this run.</summary>
public partial class KarmaNegativeRuntimeState : Component
{
    readonly Dictionary<object, KarmaNegativeFlag> _flags = new(ReferenceEqualityComparer.Instance);

    public static new bool IsActive(Player? player, KarmaNegativeFlag flag) => player?.Object.Get<KarmaNegativeRuntimeState>()?.Has(flag) == true;

    /// <summary>One for each source.</summary>
    public void Add(object source, KarmaNegativeFlag flag) => _flags[source] = flag;
    public bool Has(KarmaNegativeFlag flag) => _flags.ContainsValue(flag);
}

public enum KarmaNegativeFlag
{
    BlockHealing = 0,
    HideUnplacedBlessings = 1,
    AllEnemiesElite = 2,
}
