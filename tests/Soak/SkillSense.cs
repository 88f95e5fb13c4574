using Engine;

/// <summary>Decides when a hero's skill is worth using: he has what it needs, and a foe stands in line.</summary>
sealed class SkillSense(Random chance)
{
    const int UsualReach = 3;

    /// <summary>From the middle of a foe to its edge.</summary>
    const float HalfBody = 0.4f;
    const double ChannelSeconds = 1.6,
        ReleaseSeconds = 0.25;

    /// <summary>The key to aim with, and how long to hold it; null when a normal attack is as good.</summary>
    /// <param name="isSpared">Which foes can't be hurt now.</param>
    public (Key Key, double Seconds)? Aim(Player hero, Grid cell, Predicate<Enemy>? isSpared = null) =>
        IsWorthIt(hero) && chance.Next(3) > 0 && FoeInLine(cell, ReachOf(hero), isSpared) is { } way
            ? (
                way,
                hero.UsesActiveSkillChargeBar
                    ? ReleaseSeconds + hero.thisController.MinSkillCastingTime
                    : ChannelSeconds
            )
            : null;

    static bool IsWorthIt(Player hero) =>
        hero switch
        {
            PlayerDudi souls => souls.SoulCount >= 3,
            PlayerE100 charged => charged.CurrentElectricCurrent >= charged.skillCost,
            PlayerShaman caller => caller.spirits.Count >= 3,
            PlayerWolf wolf => !wolf.IsWolf,
            _ => true,
        };

    /// <summary>An attack around the hero reaches only foes close to him.</summary>
    static int ReachOf(Player hero) =>
        hero.chargeAttack
            is {
                behaviorModule: null,
                targetingModule: CasterOffsetGridTargetingModule { offset: var offset },
                colliderData.colliderRange: var wide
            }
        && offset == default
            ? (int)(wide / 2 + HalfBody)
            : UsualReach;

    static Key? FoeInLine(Grid cell, int reach, Predicate<Enemy>? isSpared)
    {
        foreach ((Key key, int x, int y) in NearestWay.Ways)
            for (int step = 1; step <= reach && NearestWay.At(cell, x * step, y * step) is { } seen; step++)
                if (seen.GridEntity is Enemy { IsDie: false } foe && isSpared?.Invoke(foe) != true)
                    return key;
                else if (seen.HasMainObject() || !seen.IsWalkable)
                    break;
        return null;
    }
}
