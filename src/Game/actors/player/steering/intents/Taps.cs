using Engine;

/// <summary>
/// Does what a tap means: what is on the cell ahead makes it a step, a blow or a touch. The player has decided on it a
/// moment ago, so the hero neither steps to where a foe has just gone from, nor into red that nobody could have seen.
/// </summary>
sealed class Taps(PlayerController steering)
{
    readonly SparedFood _food = new(steering.Hero);

    Player Hero => steering.Hero;

    public IntentResult TryDo(BufferedTap tap)
    {
        if (!Hero.IsFreeToStep)
            return IntentResult.Waits;
        if (Hero.ThisGrid is not { } cell)
            return IntentResult.Ends;
        if (Character.Ahead(cell, tap.Dir) is not { } target)
        {
            Hero.Bump(tap.Dir);
            return IntentResult.Ends;
        }
        TileCheckInfo met = target.CheckTileState(Hero.MoveSystem.MoveType);
        Deed plain = DeedFor(met.Result);
        // Whoever is about to be hit gets away first, and nothing that spares him a mistake holds him up.
        Deed deed = Hero.IsEndangered ? plain : WithoutMistake(plain, tap, target);
        CellAhead ahead = new(tap, cell, target, met.Entity);
        if (deed.LeadsThere)
            return tap.SetOut(Hero, target, () => deed.Do(ahead));
        if (deed.NeedsFreeHands && !Hero.IsActionEnable())
            return IntentResult.Waits;
        // The player relies on a step until he sees otherwise.
        if (tap.Glance.MayHaveSeenFree(target))
            Game.Own<Sight>().ExpectStep();
        Hero.Direction = tap.Dir;
        deed.Do(ahead);
        // A hop on the spot only frees him from slime.
        return BufferedIntent.ResultOnTheSpot(Hero);
    }

    /// <summary>Strikes whoever is on the cell ahead, or the air.</summary>
    public void Strike(Direction way)
    {
        Hero.Direction = way;
        Grid? target = Hero.ThisGrid is { } cell ? Character.Ahead(cell, way) : null;
        GridEntity? met = target?.GridEntity;
        if (met is GridFeature { IsSpared: true })
        {
            Hero.Bump(way);
            return;
        }
        // A blow into the air isn't counted, or each press would go on with the blows, and none would be a step.
        if (met is not null)
            Game.Own<HeroBlows>().Note(target, atFoe: met is Character);
        Hero.PerformAttackAction(Hero.normalAttack);
    }

    /// <summary>
    /// What the hero does in place of a step that would be a mistake; the same deed if it is none. Asked only while
    /// nothing is about to hit him. Of mistakes with a blow <see cref="HeroBlows"/> tell, and what he only passes
    /// <see cref="KeyTap.Use"/> leaves alone.
    /// </summary>
    Deed WithoutMistake(Deed deed, BufferedTap tap, Grid target)
    {
        if (!deed.LeadsThere)
            return deed;
        if (tap.IsBlowTooLate(target))
            return new(StrikeGap) { NeedsFreeHands = true };
        // Before other cells he never stops, or a click would lead him up to one that he could have walked around.
        return PathSearch.IsShunned(target) && _food.StopsHero(target) ? new(SpareFood) : deed;
    }

#pragma warning disable CS8524 // Every result has a name, and the compiler asks here for a new one.
    Deed DeedFor(TileCheckResult met) =>
        met switch
        {
            TileCheckResult.Passable or TileCheckResult.PassableWithSoftBreakable => new(Step) { LeadsThere = true },
            TileCheckResult.BlockedByReserved or TileCheckResult.EmptyHole => new(Hop),
            TileCheckResult.BlockedByCharacter or TileCheckResult.BlockedByAttackBreakable => new(Strike)
            {
                NeedsFreeHands = true,
            },
            TileCheckResult.BlockedByInteract => new(Touch) { NeedsFreeHands = true },
            TileCheckResult.BlockedByImpassable or TileCheckResult.BlockedByUnbreakable => new(Knock),
        };
#pragma warning restore CS8524

    void Step(CellAhead ahead)
    {
        if (Hero.PerformMoveAction(ahead.Cell))
            return;
        // A fence on the edge of a cell never opens. Else whoever was sent somewhere tries again.
        if (!Hero.MoveSystem.CanMoveTo(ahead.Cell))
            steering.Wishes.GiveUp();
        if (steering.Errands.Current is null)
            Hero.Bump(ahead.Tap.Dir);
    }

    void SpareFood(CellAhead ahead)
    {
        steering.Wishes.GiveUp();
        Hero.Refuse(ahead.Tap.Dir);
        _food.TellWhy(ahead.Cell);
    }

    /// <summary>A step on the spot: he can't get there now.</summary>
    void Hop(CellAhead ahead) => Hero.PerformMoveAction(ahead.Own);

    void Strike(CellAhead ahead) => Strike(ahead.Tap.Dir);

    /// <summary>The foe who was meant has just gone. So he strikes the air, and doesn't run into the gap.</summary>
    void StrikeGap(CellAhead ahead) => Strike(ahead.Tap.Dir);

    void Touch(CellAhead ahead)
    {
        Hero.Bump(ahead.Tap.Dir);
        if (ahead.Met is IInteractable thing)
            ahead.Tap.Use(thing, Hero);
    }

    /// <summary>What is there never gives way, but it may answer.</summary>
    void Knock(CellAhead ahead)
    {
        (ahead.Met as GridEntity)?.Object.Get<Sturdy>()?.Knock();
        Touch(ahead);
        if (FirstInteractable(ahead.Cell) is { } thing)
            ahead.Tap.Use(thing, Hero);
    }

    static IInteractable? FirstInteractable(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is { IsAlive: true } and IInteractable found)
                return found;
        return null;
    }

    /// <summary>What the hero does about what is on the cell ahead.</summary>
    readonly record struct Deed(Action<CellAhead> Do)
    {
        /// <summary>Whether he must have ended his last blow. Only a step may cut that short.</summary>
        public bool NeedsFreeHands { get; init; }

        /// <summary>Whether he gets onto that cell, and so maybe into the red.</summary>
        public bool LeadsThere { get; init; }
    }

    /// <param name="Own">The cell on which the hero stands.</param>
    /// <param name="Cell">The one to which the tap leads.</param>
    /// <param name="Met">Who or what is in the way there; null for nobody.</param>
    readonly record struct CellAhead(BufferedTap Tap, Grid Own, Grid Cell, IGridEntity? Met);
}
