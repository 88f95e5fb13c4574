using Engine;

/// <summary>
/// Does what a tap means: what is on the cell ahead makes it a step, a blow or a touch. The player has decided on it a
/// moment ago, so the hero neither steps to where a foe has just gone from, nor into red that nobody could have seen.
/// </summary>
sealed class Taps(PlayerController steering)
{
    /// <summary>A hero who has stood still for so long isn't just passing by any more.</summary>
    const float StandSeconds = 0.4f;

    readonly SparedFood _food = new(steering.Hero);

    Player Hero => steering.Hero;

    /// <summary>False when the tap has to wait.</summary>
    public bool TryDo(BufferedIntent tap)
    {
        // A click on the very middle of the hero leads nowhere.
        if (tap.Dir == Direction.Common)
            return true;
        // He may have begun to charge while the tap had to wait.
        steering.Skill.BreakOff();
        if (Hero.ThisGrid is not { } cell)
            return true;
        if (Character.Ahead(cell, tap.Dir) is not { } target)
        {
            Hero.Bump(tap.Dir);
            return true;
        }
        TileCheckInfo met = target.CheckTileState(Hero.MoveSystem.MoveType);
        Deed deed = IsBlowTooLate(tap, cell, target) ? Deed.Strike : DeedFor(met.Result);
        // Only a step may cut short a blow.
        bool needsFreeHands = deed is Deed.Strike or Deed.Touch;
        if (!Hero.IsActionEnable() && (needsFreeHands || !Hero.CanInterruptAttackWithMove()))
            return false;
        if (!needsFreeHands && StepIntoRed.IsTooEarly(cell, target))
            return false;
        if (deed == Deed.Step && !StepIntoRed.IsMeant(cell, target, tap.Glance))
            deed = Deed.Refuse;

        bool mayBeStep = Refuge.IsOpen(target, tap.Glance);
        Hero.Direction = tap.Dir;
        Do(deed, tap, cell, target, met.Entity);
        // Also if the hero has stopped or struck: the player relies on his step until he sees otherwise.
        if (mayBeStep && deed == Deed.Refuse)
            Game.Own<Sight>().ExpectRefusedStep(tap);
        else if (mayBeStep)
            Game.Own<Sight>().ExpectStep();
        return true;
    }

    /// <summary>Strikes whoever is there, or the air.</summary>
    public void Strike(Direction way)
    {
        Hero.Direction = way;
        Hero.PerformAttackAction(Hero.normalAttack);
    }

#pragma warning disable CS8524 // Every result has a name, and the compiler asks here for a new one.
    static Deed DeedFor(TileCheckResult met) =>
        met switch
        {
            TileCheckResult.Passable or TileCheckResult.PassableWithSoftBreakable => Deed.Step,
            TileCheckResult.BlockedByReserved or TileCheckResult.EmptyHole => Deed.Hop,
            TileCheckResult.BlockedByCharacter or TileCheckResult.BlockedByAttackBreakable => Deed.Strike,
            TileCheckResult.BlockedByInteract => Deed.Touch,
            TileCheckResult.BlockedByImpassable or TileCheckResult.BlockedByUnbreakable => Deed.Knock,
        };
#pragma warning restore CS8524

    /// <param name="met">Who or what is in the way; null for nobody.</param>
    void Do(Deed deed, BufferedIntent tap, Grid cell, Grid target, IGridEntity? met)
    {
        switch (deed)
        {
            case Deed.Refuse:
                StopBefore(tap);
                break;
            case Deed.Step when _food.StopsHero(cell, target):
                StopBefore(tap);
                _food.TellWhy(target);
                break;
            case Deed.Step:
                Step(tap, target);
                break;
            case Deed.Hop:
                Hero.PerformMoveAction(cell);
                break;
            case Deed.Strike when met is GridFeature { IsSpared: true }:
                Hero.Bump(tap.Dir);
                break;
            case Deed.Strike:
                // A blow into the air isn't counted, or each press would go on with the blows, and none would be a
                // step.
                if (met is not null)
                    Game.Own<HeroBlows>().Strike(target, atFoe: met is Character);
                Strike(tap.Dir);
                break;
            case Deed.Touch:
                Hero.Bump(tap.Dir);
                Touch(tap, met as IInteractable);
                break;
            case Deed.Knock:
                Hero.Bump(tap.Dir);
                (met as GridEntity)?.Object.Get<Sturdy>()?.Knock();
                Touch(tap, met as IInteractable);
                Touch(tap, FirstInteractable(target));
                break;
        }
    }

    void Step(BufferedIntent tap, Grid target)
    {
        bool isHeld = Hero.MoveSystem.IsSticky;
        if (!Hero.PerformMoveAction(target))
            return;
        // Slime swallows this step, but a player who has clicked on a cell wants to get there.
        if (isHeld && tap.IsChosen && steering.Errands.Current is null)
            steering.Intents.Decide(tap);
    }

    void StopBefore(BufferedIntent tap)
    {
        steering.Errands.End();
        Hero.Refuse(tap.Dir);
    }

    /// <summary>
    /// Whether the tap was to strike a foe who has gone by now. The hero strikes into the air then. But out of the red
    /// any step may be a flight, and a click says itself whom it means.
    /// </summary>
    static bool IsBlowTooLate(BufferedIntent tap, Grid cell, Grid target) =>
        !tap.IsChosen && target.IsFree && tap.Glance.MayHaveSeenFoe(target) && !Red.Endangers(cell);

    void Touch(BufferedIntent tap, IInteractable? thing)
    {
        if (thing is null || !tap.IsChosen && !thing.OpensInPassing && Hero.MoveSystem.HasMovedWithin(StandSeconds))
            return;
        // What opens without having been chosen may surprise the player, who may still be pressing keys to walk.
        if (tap.IsChosen)
            Game.Own<RestingHands>().Call();
        thing.Interact(Hero);
    }

    static IInteractable? FirstInteractable(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is { IsAlive: true } and IInteractable found)
                return found;
        return null;
    }

    /// <summary>What the hero does about what is on the cell ahead.</summary>
    enum Deed
    {
        Step,

        /// <summary>He stops before red that the player can't have meant.</summary>
        Refuse,

        /// <summary>A step on the spot: he can't get there now.</summary>
        Hop,
        Strike,
        Touch,

        /// <summary>What is there never gives way, but it may answer.</summary>
        Knock,
    }
}
