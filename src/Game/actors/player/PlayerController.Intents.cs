using Engine;

/// <summary>
/// Carries out the decision that waits as soon as the hero can: he steps, strikes, talks or uses his skill.
/// </summary>
public partial class PlayerController
{
    /// <summary>A hero who has stood still for so long isn't just passing by any more.</summary>
    const float StandSeconds = 0.6f;

    /// <summary>
    /// How long the quickest hand needs from seeing red to pressing. Before that no press is a flight.
    /// </summary>
    const float QuickHandSeconds = 0.2f;

    /// <summary>The cell from which the hero has struck last.</summary>
    Grid? _struckFrom;

    /// <summary>Game time of the hero's last step.</summary>
    double _steppedAt = double.NegativeInfinity;

    /// <summary>The real time of the hero's last step.</summary>
    double _leftAt = double.NegativeInfinity;

    /// <summary>The real time at which the press or click began that has led to the newest decision.</summary>
    double _decidedAt;

    /// <summary>What <see cref="_aimedAt"/> was for the press that has led to the newest decision.</summary>
    Grid? _meantAt;

    /// <summary>The player has chosen what the hero is to touch. It isn't just in his way.</summary>
    bool _isSent;

    SparedFood Food => field ??= new(Hero);

    /// <summary>
    /// Talks to a person beside the hero, as if he had walked into that person. The one in front of him comes first.
    /// </summary>
    public void Speak()
    {
        if (IsInputBlocked() || Hero.ThisGrid is not { } cell || !Hero.IsActionEnable())
            return;
        foreach (
            Direction way in (ReadOnlySpan<Direction>)
                [Hero.Direction, Direction.Up, Direction.Left, Direction.Right, Direction.Down]
        )
        {
            if (
                _restrictedDirection is { } only && only != way
                || GridRepository.Instance.GetGridInDirection(cell, way)?.CheckTileState(MovementType.Ground).Entity
                    is not NamedFeature
            )
                continue;
            (_errand, _isSent) = (null, true);
            TryBufferIntent(ActionType.Tap, way, Clock.Time);
            return;
        }
    }

    /// <summary>Remembers the decision. False when it comes too early in a step or blow, and is dropped.</summary>
    /// <param name="since">The game time at which its press began.</param>
    /// <param name="aimedAt">The cell of the foe whom it means; null for none.</param>
    bool TryBufferIntent(ActionType type, Direction direction, double since, Grid? aimedAt = null)
    {
        float threshold = InputBufferSettings.Threshold;
        bool isKept = Hero.CurrentState is CharacterState.Moving or CharacterState.Attacking
            ? InputBufferSettings.CanBufferDuringAction(Hero.TimeInCurrentAction, Hero.CurrentActionDuration, threshold)
            : threshold == 0 || Hero.CurrentState == CharacterState.Casting || Hero.IsActionEnable();
        if (isKept)
            Decide(new(type, direction), RealTimeOf(since), aimedAt);
        return isKept;
    }

    void Decide(BufferedIntent intent, double at, Grid? aimedAt = null)
    {
        if (_bufferedIntent is null)
            _furtherSteps.Clear();
        if (GoesOnFleeing(intent, at) || IsDodgeDue && !LeadsOut(intent))
            return;
        (_bufferedIntent, _decidedAt, _meantAt) = (intent, at, aimedAt);
        _furtherSteps.Clear();
    }

    /// <summary>For a press that ends now. In slow motion it comes out a little late.</summary>
    double RealTimeOf(double since) => Clock.RealTime - (Clock.Time - since);

    /// <summary>
    /// Whether the step would lead into red that the player didn't mean: it has appeared too late for him to see, or he
    /// saw the hero still stand one cell before and meant the step from there. Out of other red any step may be a
    /// flight.
    /// </summary>
    bool IsUnseenRed(Grid cell, Grid target)
    {
        double seenAt = _decidedAt - GoneFoes.HandSeconds;
        // On a longer way the hero finds out of the red by himself.
        bool isFlight = _isSent && !_isOneStep ? Red.LiesOn(cell) : MayFlee(cell, _decidedAt);
        return Red.LiesOn(target) && !isFlight && (!Red.LayOn(target, seenAt) || _leftAt > seenAt);
    }

    /// <summary>
    /// Whether a press that isn't over yet leads better out of the red than the decision that waits. A blow that began
    /// now would keep the hero there after the press. It need only be as good if that decision knew nothing of the red:
    /// a step to somewhere else first would lead the flight astray.
    /// </summary>
    bool WouldHoldUpFlight(BufferedIntent intent)
    {
        if (
            _pressedAt is not { } since
            || _isResumed
            || intent.Type != ActionType.Tap
            || Hero.ThisGrid is not { } cell
            || !Red.LiesOn(cell)
        )
            return false;
        int pressed = StepsTowardsSafety(_pressDirection),
            decided = StepsTowardsSafety(intent.Dir);
        return pressed > decided
            || pressed == decided
                && pressed > 0
                && _pressDirection != intent.Dir
                && MayFlee(cell, RealTimeOf(since))
                && !MayFlee(cell, _decidedAt);

        // No step, one through more of the red, or one out of it.
        int StepsTowardsSafety(Direction way) =>
            Character.Ahead(cell, way) is not { IsFree: true } next ? 0
            : Red.LiesOn(next) ? 1
            : 2;
    }

    /// <summary>Whether a press at that real time may have been meant to leave the red on that cell.</summary>
    internal static bool MayFlee(Grid cell, double pressedAt) => Red.LayOn(cell, pressedAt - QuickHandSeconds);

    /// <summary>False when nothing else may happen in this step.</summary>
    bool Process(BufferedIntent intent)
    {
        bool isTap = intent.Type == ActionType.Tap;
        if (_restrictedActionType is { } only && intent.Type != only)
        {
            _bufferedIntent = null;
            Hero.HideChargeBar(true);
            return false;
        }
        if (
            !Hero.IsActionEnable()
            && Hero.CurrentState != CharacterState.Casting
            && !(isTap && Hero.CanInterruptAttackWithMove())
        )
            return true;
        // Forgotten first, since what it starts may already bring the next decision.
        _bufferedIntent = null;
        if (!isTap)
            Skill.Release();
        else if (ProcessTapAction(intent.Dir))
            TakeFurtherStep();
        else
            _bufferedIntent ??= intent;
        return true;
    }

    /// <summary>False when the tap has to wait.</summary>
    bool ProcessTapAction(Direction direction)
    {
        // A click on the very middle of the hero leads nowhere.
        if (direction == Direction.Common)
            return true;
        // The tap may have come in the very step in which the skill was let go.
        if (Hero.CurrentState == CharacterState.Casting)
            Hero.CancelCasting();
        if (Hero.ThisGrid is not { } cell)
            return true;
        if (Character.Ahead(cell, direction) is not { } target)
        {
            Hero.Bump(direction);
            return true;
        }
        TileCheckInfo found = target.CheckTileState(Hero.MoveSystem.MoveType);
        TileCheckResult met = StrikesOn(direction, cell, target) ? TileCheckResult.BlockedByCharacter : found.Result;
        bool isInTheWay =
            met
            is TileCheckResult.BlockedByCharacter
                or TileCheckResult.BlockedByAttackBreakable
                or TileCheckResult.BlockedByInteract;
        if (!Hero.IsActionEnable() && (isInTheWay || !Hero.CanInterruptAttackWithMove()))
            return false;
        // The red is gone, but its blow still hits for a moment, and nobody means to step into that.
        if (!isInTheWay && Red.HasJustStruck(target) && !Red.HasJustLainOn(cell))
            return false;

        NoteTakenRefuge(cell, target);
        Hero.Direction = direction;
        Hero.HideChargeBar(true);
        Act(met, found.Entity, cell, target, direction);
        return true;
    }

    /// <summary>The hero steps onto that cell, strikes who stands there, or touches what stands there.</summary>
    void Act(TileCheckResult met, object? inTheWay, Grid cell, Grid target, Direction direction)
    {
        switch (met)
        {
            case TileCheckResult.Passable or TileCheckResult.PassableWithSoftBreakable when IsUnseenRed(cell, target):
                _errand = null;
                Hero.Bump(direction);
                break;
            case TileCheckResult.Passable when Food.StopsHero(cell, target):
                _errand = null;
                Hero.Bump(direction);
                Food.TellWhy(target);
                break;
            case TileCheckResult.Passable or TileCheckResult.PassableWithSoftBreakable:
                _steppedAt = Clock.Time;
                bool isHeld = Hero.MoveSystem.IsSticky;
                // Slime swallows this step, but a player who has clicked on a cell wants to get there.
                if (!Hero.PerformMoveAction(target))
                    break;
                _leftAt = Clock.RealTime;
                if (isHeld && _isSent)
                    _errand ??= target;
                break;
            case TileCheckResult.BlockedByReserved or TileCheckResult.EmptyHole:
                Hero.PerformMoveAction(cell);
                break;
            // One blow too many in a fight must not cost a pickaxe.
            case TileCheckResult.BlockedByAttackBreakable
                when inTheWay is Wall { CurrentDurability: 1 } && Game.Own<HeroBlows>().IsStillFighting:
                Hero.Bump(direction);
                break;
            case TileCheckResult.BlockedByCharacter or TileCheckResult.BlockedByAttackBreakable:
                _struckFrom = cell;
                // A blow into the air isn't counted, or each press would go on with the blows, and none would be a
                // step.
                if (inTheWay is null)
                    _errand = null;
                else
                    Game.Own<HeroBlows>().Strike(atFoe: met == TileCheckResult.BlockedByCharacter);
                Hero.PerformAttackAction(Hero.normalAttack);
                break;
            case TileCheckResult.BlockedByInteract:
                Hero.Bump(direction);
                Touch(inTheWay as IInteractable);
                break;
            default:
                Hero.Bump(direction);
                (inTheWay as GridEntity)?.Object.Get<Sturdy>()?.Knock();
                Touch(inTheWay as IInteractable);
                Touch(FirstInteractable(target));
                break;
        }
    }

    /// <summary>
    /// Whether a blow strikes into the air instead of being a step: its target is gone, and where that stood something
    /// is about to land, a foe is near, or food lies that would be wasted. In the red it is always a step.
    /// </summary>
    bool StrikesOn(Direction direction, Grid cell, Grid target)
    {
        if (Red.HasJustLainOn(cell))
            return false;
        if (_meantAt == target && (Red.LiesOn(target) || IsNearFoe(target)))
            return true;
        if (_struckFrom != cell || Hero.Direction != direction)
            return false;
        HeroBlows blows = Game.Own<HeroBlows>();
        // A click has found its foe already.
        return blows.HaveJustMet && !_isSent && target.IsFree && IsNearFoe(target)
            || blows.IsStillStriking && (Red.LiesOn(target) || PathSearch.WastesFood(target));
    }

    static bool IsNearFoe(Grid cell)
    {
        const int Near = 2;
        foreach (Grid near in new CellSquare(cell, Near))
            if (near.GridEntity is Enemy { IsDie: false })
                return true;
        return false;
    }

    void Touch(IInteractable? thing)
    {
        if (thing is null || !_isSent && !thing.OpensInPassing && !Clock.IsOver(_steppedAt + StandSeconds))
            return;
        // What opens without having been chosen may surprise the player, who may still be pressing keys to walk.
        if (_isSent)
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
}
