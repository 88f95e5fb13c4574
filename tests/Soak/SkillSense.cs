using Engine;

/// <summary>Knows when a hero's skill is worth it: he has what it needs, and somebody stands in line.</summary>
sealed class SkillSense(Random chance)
{
    const int Reach = 3;
    const double ChannelSeconds = 1.6, ReleaseSeconds = 0.25;
    static readonly (Key Key, int X, int Y)[] _ways = [(Key.W, 0, 1), (Key.S, 0, -1), (Key.A, -1, 0), (Key.D, 1, 0)];

    /// <summary>Where to, and how long he holds. Null when a blow does as well.</summary>
    /// <param name="isSpared">Somebody whom nothing hurts now.</param>
    public (Key Key, double Seconds)? Aim(Player hero, Grid cell, Predicate<Enemy>? isSpared = null) => IsWorthIt(hero) && chance.Next(3) > 0 && FoeInLine(cell, isSpared) is { } way
        ? (way, hero.UsesActiveSkillChargeBar ? ReleaseSeconds + (hero.thisController?.MinSkillCastingTime ?? 0) : ChannelSeconds) : null;

    static bool IsWorthIt(Player hero) => hero switch
    {
        PlayerDudi souls => souls.SoulCount >= 3,
        PlayerE100 charged => charged.CurrentElectricCurrent >= charged.skillCost,
        PlayerShaman caller => caller.spirits.Count >= 3,
        PlayerWolf wolf => !wolf.IsWolf,
        _ => true,
    };

    static Key? FoeInLine(Grid cell, Predicate<Enemy>? isSpared)
    {
        foreach ((Key key, int x, int y) in _ways)
            for (int step = 1; step <= Reach && GridRepository.Instance?.GetGridAt(cell.x + x * step, cell.y + y * step) is { } seen; step++)
                if (seen.GridEntity is Enemy { IsDie: false } foe && isSpared?.Invoke(foe) != true) return key;
                else if (seen.HasMainObject() || !seen.IsWalkable) break;
        return null;
    }
}
