using Engine;

/// <summary>The one decision that waits, and how it is carried out as soon as the hero can.</summary>
public partial class PlayerController
{
    /// <summary>A hero who has stood for so long isn't on his way any more.</summary>
    const float StandSeconds = 0.6f;

    /// <summary>A player who presses on against food for so long wants it.</summary>
    const float InsistsSeconds = 2;

    /// <summary>How long a player remembers why the hero has left food where it lies.</summary>
    const float ForgetsSeconds = 10;

    /// <summary>The hero's newest blow went out from here.</summary>
    Grid? _struckFrom;

    /// <summary>Where food lies that the hero has left there, and since when.</summary>
    (Grid? Cell, double At) _spared;

    /// <summary>Game time of his newest step by keys or a finger.</summary>
    double _steppedAt = double.NegativeInfinity;

    /// <summary>The player has pressed the very thing that the hero touches. It isn't only in his way.</summary>
    bool _isSent;

    /// <summary>
    /// To whoever stands beside him, as if he had walked against him. The one before him comes first.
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
            TryBufferIntent(ActionType.Tap, way);
            return;
        }
    }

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
        // Forgotten first: what it starts may decide anew.
        _bufferedIntent = null;
        if (!isTap)
            Skill.Release();
        else if (!ProcessTapAction(intent.Dir))
            _bufferedIntent ??= intent;
        return true;
    }

    /// <summary>False when it must wait.</summary>
    bool ProcessTapAction(Direction direction)
    {
        if (direction == Direction.Common)
            return true;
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

        Hero.Direction = direction;
        Hero.HideChargeBar(true);
        Act(met, found.Entity, cell, target, direction);
        return true;
    }

    /// <summary>The hero goes to that cell, strikes who stands there or touches what does.</summary>
    void Act(TileCheckResult met, object? inTheWay, Grid cell, Grid target, Direction direction)
    {
        switch (met)
        {
            case TileCheckResult.Passable when StopsBeforeFood(cell, target):
                _errand = null;
                Hero.Bump(direction);
                TellWhyFoodIsLeft(target);
                break;
            case TileCheckResult.Passable or TileCheckResult.PassableWithSoftBreakable:
                _steppedAt = Clock.Time;
                bool isHeld = Hero.MoveSystem.IsSticky;
                // Slime takes this step away, and who has clicked on a cell wants to get there.
                if (Hero.PerformMoveAction(target) && isHeld && _isSent)
                    _errand ??= target;
                break;
            case TileCheckResult.BlockedByReserved or TileCheckResult.EmptyHole:
                Hero.PerformMoveAction(cell);
                break;
            // One blow too many in a fight mustn't cost a pickaxe.
            case TileCheckResult.BlockedByAttackBreakable
                when inTheWay is Wall { CurrentDurability: 1 } && Game.Own<HeroBlows>().StillFight:
                Hero.Bump(direction);
                break;
            case TileCheckResult.BlockedByCharacter or TileCheckResult.BlockedByAttackBreakable:
                _struckFrom = cell;
                // A blow at nobody isn't one more, or the hands would never rest and he would strike on and on.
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
    /// What the last blow was for is gone, and something is about to land there, or food lies there that nobody needs
    /// yet. A further press strikes at nobody, but it doesn't carry the hero there.
    /// </summary>
    bool StrikesOn(Direction direction, Grid cell, Grid target) =>
        _struckFrom == cell
        && Hero.Direction == direction
        && Game.Own<HeroBlows>().StillStrike
        && !DangerArea.LiesOn(cell)
        && (DangerArea.LiesOn(target) || PathSearch.WastesFood(target));

    /// <summary>
    /// A hero who is healthy, or can't be healed now, stops before food. Whoever has seen why and still presses wants
    /// it all the same. While somebody fights or something is about to land, a step may be worth more than a meal.
    /// </summary>
    bool StopsBeforeFood(Grid cell, Grid target) =>
        ConsumableItem.HealsNothing(Hero)
        && PathSearch.WastesFood(target)
        && !DangerArea.LiesOn(cell)
        && GameManager.Instance.CurrentRoom is not { HasLivingEnemies: true }
        && (
            !IsSpared(target)
            || !Game.Own<RestingHands>().HaveLookedUp(_spared.At) && !Clock.IsRealOver(_spared.At + InsistsSeconds)
        );

    /// <summary>The hero has stopped there, and the player still knows why.</summary>
    bool IsSpared(Grid target) => _spared.Cell == target && !Clock.IsRealOver(_spared.At + ForgetsSeconds);

    void TellWhyFoodIsLeft(Grid target)
    {
        if (IsSpared(target))
            return;
        _spared = (target, Clock.RealTime);
        ConsumableItem.TellHealsNothing(Hero);
    }

    void Touch(IInteractable? thing)
    {
        if (thing is null || !_isSent && !thing.OpensInPassing && !Clock.IsOver(_steppedAt + StandSeconds))
            return;
        // What opens before somebody who walked there may be news to him, and he may still walk.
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
