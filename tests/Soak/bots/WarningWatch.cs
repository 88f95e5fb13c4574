/// <summary>
/// Remembers since when each cell has been shown as dangerous, and how long before each hit the hero was warned.
/// </summary>
public sealed class WarningWatch
{
    /// <summary>Projectiles and charging foes may hit that long after the warning has ended.</summary>
    const double LatestSeconds = 1;

    /// <summary>A cell that turns dangerous again within that time counts as dangerous all along.</summary>
    const double LongestGapSeconds = 0.5;

    /// <summary>How long the attack itself is visible after its warning.</summary>
    const double BlowSeconds = 0.15;

    readonly Dictionary<(int, int), (double Since, double Shown, double Last)> _cells = [];
    readonly List<DangerArea> _areas = [];
    readonly GameDriver _driver;
    readonly Player _hero;

    public WarningWatch(GameDriver driver, Player hero)
    {
        _driver = driver;
        _hero = hero;
        hero.HealthSystem.OnBeforeDamageTaken += Note;
    }

    /// <summary>How many seconds of warning there were before each hit; 0 for none.</summary>
    public List<double> Warned { get; } = [];

    /// <summary>How many hits each attack has landed, by its name.</summary>
    public Dictionary<string, int> Hits { get; } = [];

    /// <summary>The hit with the shortest warning, as a text for the log.</summary>
    public string Worst { get; private set; } = "";

    double Now => _driver.Game.Clock.Time;

    /// <summary>Called after each step.</summary>
    public void Step()
    {
        _areas.Clear();
        _driver.Game.Tree.Root.GetAllInChildren(_areas);
        foreach (DangerArea area in _areas)
            Mark((int)MathF.Round(area.Object.Position.X), (int)MathF.Round(area.Object.Position.Y));
    }

    /// <summary>Notes that the cell looks dangerous in this step.</summary>
    public void Mark(int x, int y)
    {
        bool isKnown = _cells.TryGetValue((x, y), out var known);
        _cells[(x, y)] = (
            isKnown && Now - known.Last < LongestGapSeconds ? known.Since : Now,
            isKnown && Now - known.Last < BlowSeconds ? known.Shown : Now,
            Now
        );
    }

    /// <summary>
    /// For how many seconds the cell has been shown as dangerous; null when it isn't. Each red has to be noticed anew.
    /// </summary>
    public double? DangerOf(int x, int y) =>
        _cells.TryGetValue((x, y), out var known) && Now - known.Last < BlowSeconds ? Now - known.Shown : null;

    /// <summary>Poison and fire need no warning of their own: the attack that caused them had one.</summary>
    public static bool NeedsWarning(DamageInfo hit) =>
        hit.IsFromTrap || hit.Attacker is not null && (hit.IsBlow || hit.HitPoint != default);

    /// <summary>
    /// When the danger began that the cell shows, or has shown until a moment ago, since a projectile may still be on
    /// its way; null for none.
    /// </summary>
    public double? ShownSince(Grid? cell) =>
        cell is not null && _cells.TryGetValue((cell.x, cell.y), out var known) && Now - known.Last < LatestSeconds
            ? known.Shown
            : null;

    bool Note(DamageInfo hit)
    {
        if (!NeedsWarning(hit))
            return false;
        double longest = 0;
        foreach (Grid? cell in new[] { _hero.ThisGrid, _hero.PrevGrid })
            if (
                cell is not null
                && _cells.TryGetValue((cell.x, cell.y), out var known)
                && Now - known.Last < LatestSeconds
            )
                longest = Math.Max(longest, Now - known.Since);
        string by = hit.AttackData?.Name ?? "a blow";
        if (Warned.Count == 0 || longest < Warned.Min())
            Worst = $"{longest:0.00} s before {by} of {hit.Attacker}";
        Warned.Add(longest);
        Hits[by] = Hits.GetValueOrDefault(by) + 1;
        return false;
    }
}
