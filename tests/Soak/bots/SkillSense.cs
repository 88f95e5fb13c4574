using Engine;

/// <summary>Decides when a hero's skill is worth using: he has what it needs, and a foe stands in line.</summary>
sealed class SkillSense(Random chance)
{
    /// <summary>From the middle of a foe to its edge.</summary>
    const float HalfBody = 0.4f;
    const double ChannelSeconds = 1.6,
        ReleaseSeconds = 0.25;

    /// <summary>The key to aim with, and how long to hold it; null when a normal attack is as good.</summary>
    /// <param name="isSpared">Which foes can't be hurt now.</param>
    public (Key Key, double Seconds)? Aim(Player hero, Grid cell, Predicate<Enemy>? isSpared = null) =>
        IsWorthIt(hero) && (Shoots(hero) || chance.Next(3) > 0) && Target(hero, cell, isSpared) is { } way
            ? (
                way,
                hero.UsesActiveSkillChargeBar
                    ? ReleaseSeconds + hero.thisController.MinSkillCastingTime
                    : ChannelSeconds
            )
            : null;

    /// <summary>Whether the hero shoots for as long as a press is held. Such heroes are best at a distance.</summary>
    public static bool Shoots(Player hero) => hero is ChannellingPlayer;

    /// <summary>The key that aims at somebody whom the skill reaches from that cell; null for nobody.</summary>
    public static Key? Target(Player hero, Grid cell, Predicate<Enemy>? isSpared = null) =>
        hero is PlayerShaman { range: var far }
            ? FoeAround(cell, far, isSpared)
            : FoeInLine(cell, ReachOf(hero), hero.chargeReach.Any(static reached => reached.y < 0), isSpared);

    static bool IsWorthIt(Player hero) =>
        !KarmaManager.Instance.IsActiveSkillUseBlocked
        && hero switch
        {
            PlayerDudi souls => souls.SoulCount >= 3,
            PlayerE100 charged => charged.CurrentElectricCurrent >= charged.skillCost,
            PlayerShaman caller => caller.spirits.Count >= 3,
            PlayerWolf wolf => !wolf.IsWolf,
            _ => true,
        };

    /// <summary>
    /// The game shows which cells a skill reaches. Dudi's souls widen his. Arrows fall short when they fly more slowly,
    /// or for a shorter time.
    /// </summary>
    static int ReachOf(Player hero)
    {
        if (hero is PlayerDudi { SoulCount: > 1 and var souls } dudi)
            return (int)(dudi.soulAttacks[souls - 2].colliderData.colliderRange / 2 + HalfBody);
        // He could dash farther, but that would end right among his foes.
        if (hero is PlayerWarrior)
            return 1;
        int shown = hero.chargeReach.Max(static reached => reached.y);
        float flight = KarmaManager.Instance.PlayerProjectileSpeedMultiplier / BlessingTimeHelper.GlobalTimeScale;
        return (hero.GetHoldAttack() ?? hero.chargeAttack)?.behaviorModule is ProjectileBehaviorModule
            ? (int)(shown * Math.Min(1, flight))
            : shown;
    }

    static Key? FoeAround(Grid cell, int far, Predicate<Enemy>? isSpared)
    {
        foreach (Grid near in new CellSquare(cell, far))
            if (near.GridEntity is Enemy { IsDie: false } foe && isSpared?.Invoke(foe) != true)
                return NearestWay.Ways.MaxBy(way => way.X * (near.x - cell.x) + way.Y * (near.y - cell.y)).Key;
        return null;
    }

    /// <param name="isAround">Whoever charges a blow around himself begins while his foe is still coming.</param>
    static Key? FoeInLine(Grid cell, int reach, bool isAround, Predicate<Enemy>? isSpared)
    {
        foreach ((Key key, int x, int y) in NearestWay.Ways)
            for (
                int step = 1;
                step <= (isAround ? reach + 1 : reach) && NearestWay.At(cell, x * step, y * step) is { } seen;
                step++
            )
                if (
                    seen.GridEntity is Enemy { IsDie: false } foe
                    && isSpared?.Invoke(foe) != true
                    && (step <= reach || foe.CurrentState == CharacterState.Moving)
                    && !IsWarded(foe, cell)
                )
                    return key;
                else if (seen.HasMainObject() || !seen.IsWalkable)
                    break;
        return null;
    }

    /// <summary>Whether a warden's field lies between the two. Everybody sees that no shot passes it.</summary>
    static bool IsWarded(Enemy foe, Grid cell)
    {
        const int Field = 2;
        return GameManager.Instance.CurrentRoom?.SpawnedEnemies.Any(one =>
                one is { IsDie: false, EliteVariant: EliteVariantType.Warden, ThisGrid: { } middle }
                && new CellSquare(middle, Field).Holds(foe)
                && Math.Max(Math.Abs(cell.x - middle.x), Math.Abs(cell.y - middle.y)) > Field
            ) == true;
    }
}
