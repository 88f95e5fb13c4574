using Engine;

/// <summary>The one decision that waits, and how it is carried out as soon as the hero can.</summary>
public partial class PlayerController
{
    /// <summary>Who has stood for so long isn't on his way any more.</summary>
    const float StandSeconds = 0.6f;

    /// <summary>His newest blow went out from here.</summary>
    Grid? _struckFrom;

    /// <summary>Game time of his newest step by keys or a finger.</summary>
    double _steppedAt = double.NegativeInfinity;

    /// <summary>What he touches was pressed itself, and isn't only in his way.</summary>
    bool _isSent;

    bool TryBufferIntent(ActionType type, Direction direction)
    {
        float threshold = InputBufferSettings.Threshold;
        bool isKept = Hero.CurrentState is CharacterState.Moving or CharacterState.Attacking
            ? InputBufferSettings.CanBufferDuringAction(Hero.TimeInCurrentAction, Hero.CurrentActionDuration, threshold)
            : threshold == 0 || Hero.CurrentState == CharacterState.Casting || Hero.IsActionEnable();
        if (isKept)
            _bufferedIntent = new(type, direction);
        return isKept;
    }

    /// <summary>False when nothing else may happen in this step.</summary>
    bool Process(Player hero, BufferedIntent intent)
    {
        bool isTap = intent.Type == ActionType.Tap;
        if (_restrictedActionType is { } only && intent.Type != only)
        {
            _bufferedIntent = null;
            hero.HideChargeBar(true);
            return false;
        }
        if (
            !hero.IsActionEnable()
            && hero.CurrentState != CharacterState.Casting
            && !(isTap && hero.CanInterruptAttackWithMove())
        )
            return true;
        // Forgotten first: what it starts may decide anew.
        _bufferedIntent = null;
        if (!isTap)
            ReleaseSkill(hero);
        else if (!ProcessTapAction(hero, intent.Dir))
            _bufferedIntent ??= intent;
        return true;
    }

    /// <summary>False when it must wait.</summary>
    bool ProcessTapAction(Player hero, Direction direction)
    {
        if (direction == Direction.Common)
            return true;
        if (hero.CurrentState == CharacterState.Casting)
            hero.CancelCasting();
        if (hero.ThisGrid is not { } cell)
            return true;
        if (GridRepository.Instance.GetGridInDirection(cell, direction) is not { } target || target == cell)
        {
            hero.Bump(direction);
            return true;
        }
        TileCheckInfo found = target.CheckTileState(hero.MoveSystem.MoveType);
        TileCheckResult met = StrikesOn(hero, direction, cell, target)
            ? TileCheckResult.BlockedByCharacter
            : found.Result;
        bool isInTheWay =
            met
            is TileCheckResult.BlockedByCharacter
                or TileCheckResult.BlockedByAttackBreakable
                or TileCheckResult.BlockedByInteract;
        if (!hero.IsActionEnable() && (isInTheWay || !hero.CanInterruptAttackWithMove()))
            return false;

        hero.Direction = direction;
        hero.HideChargeBar(true);
        switch (met)
        {
            case TileCheckResult.Passable or TileCheckResult.PassableWithSoftBreakable:
                _steppedAt = Clock.Time;
                hero.PerformMoveAction(target);
                break;
            case TileCheckResult.BlockedByReserved or TileCheckResult.EmptyHole:
                hero.PerformMoveAction(cell);
                break;
            case TileCheckResult.BlockedByCharacter or TileCheckResult.BlockedByAttackBreakable:
                _struckFrom = cell;
                Game.Own<RestingHands>().Strike();
                hero.PerformAttackAction(hero.normalAttack);
                break;
            case TileCheckResult.BlockedByInteract:
                hero.Bump(direction);
                Touch(hero, found.Entity as IInteractable);
                break;
            default:
                hero.Bump(direction);
                (found.Entity as GridEntity)?.Object.Get<Sturdy>()?.Knock();
                Touch(hero, found.Entity as IInteractable);
                Touch(hero, FirstInteractable(target));
                break;
        }
        return true;
    }

    /// <summary>
    /// Whoever was struck has stepped aside, and something is about to land where he stood. The next blow finds nobody,
    /// but it doesn't carry the hero there.
    /// </summary>
    bool StrikesOn(Player hero, Direction direction, Grid cell, Grid target) =>
        _struckFrom == cell
        && hero.Direction == direction
        && Game.Own<RestingHands>().StillStrike
        && DangerArea.LiesOn(target)
        && !DangerArea.LiesOn(cell);

    /// <summary>
    /// To whoever stands beside him, as if he had walked against him. The one before him comes first.
    /// </summary>
    public void Speak()
    {
        if (IsInputBlocked() || Hero is not { ThisGrid: { } cell } hero || !hero.IsActionEnable())
            return;
        foreach (
            Direction way in (ReadOnlySpan<Direction>)
                [hero.Direction, Direction.Up, Direction.Left, Direction.Right, Direction.Down]
        )
        {
            if (
                _restrictedDirection is { } only && only != way
                || GridRepository.Instance.GetGridInDirection(cell, way)?.CheckTileState(MovementType.Ground).Entity
                    is not NamedFeature
            )
                continue;
            (_errand, _isSent) = (null, true);
            TryBufferIntent(ActionType.Tap, way);
            return;
        }
    }

    void Touch(Player hero, IInteractable? thing)
    {
        if (thing is null || !_isSent && !thing.OpensInPassing && !Clock.IsOver(_steppedAt + StandSeconds))
            return;
        // What opens before somebody who walked there may be news to him, and he may still walk.
        if (_isSent)
            Game.Own<RestingHands>().Call();
        thing.Interact(hero);
    }

    static IInteractable? FirstInteractable(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is { IsAlive: true } and IInteractable found)
                return found;
        return null;
    }
}
