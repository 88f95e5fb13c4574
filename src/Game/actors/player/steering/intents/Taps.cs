using Engine;

/// <summary>
/// Does what a tap means: what is on the cell ahead makes it a step, a blow or a touch. The player has decided on it a
/// moment ago, so the hero neither steps to where a foe has just gone from, nor into red that nobody can have seen.
/// </summary>
sealed class Taps(Player hero)
{
    readonly SparedFood _food = new(hero);

    /// <summary>What the hero does about what is on the cell ahead.</summary>
    enum Deed
    {
        Step,

        /// <summary>On the spot: he can't get there now. It also frees him from slime.</summary>
        Hop,
        Strike,
        Touch,

        /// <summary>What is there never gives way, but it may answer.</summary>
        Knock,

        /// <summary>He stops before food, and the player reads why.</summary>
        SpareFood,
    }

    public IntentResult TryDo(BufferedTap tap)
    {
        if (!hero.IsFreeToStep)
            return IntentResult.Waits;
        if (hero.ThisGrid is not { } cell)
            return IntentResult.Ends;
        if (Character.Ahead(cell, tap.Dir) is not { } target)
        {
            hero.Bump(tap.Dir);
            return IntentResult.GivesUp;
        }
        TileCheckInfo met = target.CheckTileState(hero.MoveSystem.MoveType);
        Deed deed = DeedFor(met.Result);
        // A hero who is about to be hit gets away first, and nothing that spares him a mistake holds him up.
        if (deed == Deed.Step && !hero.IsEndangered)
            deed = WithoutMistake(tap, target);
        // A player who can't have seen the red yet meant the foe, and over there he is hit as soon.
        else if (
            deed == Deed.Step
            && !tap.Glance.MayHaveSeenRed(cell)
            && !StepIntoRed.IsFlight(cell, target)
            && tap.IsBlowTooLate(target)
        )
            deed = Deed.Strike;
        // Only a step may cut short a blow.
        if (deed is Deed.Strike or Deed.Touch && !hero.IsActionEnable())
            return IntentResult.Waits;
        if (deed != Deed.Step)
        {
            string at = deed == Deed.Strike && target.IsFree ? " at a foe that has gone" : "";
            hero.thisController.Told?.Invoke($"{tap.Dir}: {deed}{at}");
            // The player relies on a step until he sees otherwise.
            if (tap.Glance.MayHaveSeenFree(target))
                Game.Own<Sight>().ExpectStep();
            hero.Direction = tap.Dir;
        }
        return deed switch
        {
            Deed.Step => SetOut(target, tap),
            Deed.Hop => Hop(cell),
            Deed.Strike => Strike(tap),
            Deed.Touch => Touch(tap, met.Entity),
            Deed.Knock => Knock(tap, met.Entity, target),
            Deed.SpareFood => SpareFood(tap, target),
        };
    }

    /// <summary>
    /// Lets the hero set out to that cell as soon as he can. But he runs neither into a blow that is landing, nor into
    /// red that the player can't have seen.
    /// </summary>
    public IntentResult SetOut(Grid next, BufferedIntent step)
    {
        if (!hero.IsFreeToStep)
            return IntentResult.Waits;
        if (hero.ThisGrid is not { } cell)
            return IntentResult.Ends;
        // The red there has gone, but its blow still hits for a moment.
        if (Red.IsHitting(next))
            return IntentResult.Waits;
        if (!StepIntoRed.IsMeant(cell, next, step.Glance))
            return IntentResult.Refuses;
        Game.Own<Sight>().ExpectStep();
        hero.Direction = step.Dir;
        if (!hero.PerformMoveAction(next))
        {
            hero.Bump(step.Dir);
            return IntentResult.GivesUp;
        }
        return hero.ThisGrid == next ? IntentResult.Steps : ResultOnTheSpot();
    }

    /// <summary>Strikes what is on the cell ahead, or the air.</summary>
    public void Strike(Direction way)
    {
        hero.Direction = way;
        Grid? target = hero.ThisGrid is { } cell ? Character.Ahead(cell, way) : null;
        GridEntity? met = target?.GridEntity;
        if (met is GridFeature { IsSpared: true })
        {
            hero.Bump(way);
            return;
        }
        // A blow into the air isn't counted, or each press would go on with the blows, and none would be a step.
        if (met is not null)
            Game.Own<HeroBlows>().Note(target, atFoe: met is Character);
        hero.PerformAttackAction(hero.normalAttack);
    }

    static Deed DeedFor(TileCheckResult met) =>
        met switch
        {
            TileCheckResult.Passable or TileCheckResult.PassableWithSoftBreakable => Deed.Step,
            TileCheckResult.BlockedByReserved or TileCheckResult.EmptyHole => Deed.Hop,
            TileCheckResult.BlockedByCharacter or TileCheckResult.BlockedByAttackBreakable => Deed.Strike,
            TileCheckResult.BlockedByInteract => Deed.Touch,
            TileCheckResult.BlockedByImpassable or TileCheckResult.BlockedByUnbreakable => Deed.Knock,
        };

    /// <summary>
    /// What the hero does in place of a step that would be a mistake. Asked only while nothing is about to hit him. Of
    /// mistakes with a blow <see cref="HeroBlows"/> tell, and what he only passes <see cref="KeyTap.Use"/> leaves
    /// alone.
    /// </summary>
    Deed WithoutMistake(BufferedTap tap, Grid target)
    {
        // The foe that was meant has just gone. So he strikes the air, and doesn't run into the gap.
        if (tap.IsBlowTooLate(target))
            return Deed.Strike;
        return PathSearch.WhyShunned(target) switch
        {
            Shunned.AsFood when _food.StopsHero(target) => Deed.SpareFood,
            // The player sees where that leads.
            Shunned.No or Shunned.AsWayOut or Shunned.AsTrap or Shunned.AsCall or Shunned.AsFood => Deed.Step,
        };
    }

    /// <summary>What has become of a step that has left the hero on his cell.</summary>
    IntentResult ResultOnTheSpot() =>
        hero is { CurrentState: CharacterState.Moving, MoveSystem.IsSticky: true }
            ? IntentResult.Sticks
            : IntentResult.Ends;

    IntentResult Hop(Grid cell)
    {
        hero.PerformMoveAction(cell);
        return ResultOnTheSpot();
    }

    IntentResult Strike(BufferedTap tap)
    {
        Strike(tap.Dir);
        return IntentResult.Ends;
    }

    IntentResult Touch(BufferedTap tap, IGridEntity? met)
    {
        hero.Bump(tap.Dir);
        if (met is IInteractable thing)
            tap.Use(thing, hero);
        return IntentResult.Ends;
    }

    IntentResult Knock(BufferedTap tap, IGridEntity? met, Grid target)
    {
        Sturdy.Of(met as GridEntity)?.Try(new(target.x, target.y));
        Touch(tap, met);
        if (FirstInteractable(target) is { } thing)
            tap.Use(thing, hero);
        return IntentResult.Ends;
    }

    IntentResult SpareFood(BufferedTap tap, Grid target)
    {
        hero.Refuse(tap.Dir);
        _food.TellWhy(target);
        return IntentResult.GivesUp;
    }

    static IInteractable? FirstInteractable(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is { IsAlive: true } and IInteractable found)
                return found;
        return null;
    }
}
