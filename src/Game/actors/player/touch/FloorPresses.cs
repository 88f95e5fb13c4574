using System.Numerics;
using Engine;

/// <summary>
/// A click into the room steers the hero that way, as the key would: he steps or strikes, and held down it charges.
/// Where no foe is near he walks all the way.
/// </summary>
public sealed class FloorPresses : Component
{
    /// <summary>Over his foot, in cells: what he points at is seen from there.</summary>
    const float Chest = 0.3f;

    /// <summary>How many cells a gate may reach up from its own.</summary>
    const int Tallest = 2;

    public required VirtualController virtualController;

    /// <summary>Whoever holds longer doesn't want to go there.</summary>
    const float HoldSeconds = 0.25f;

    /// <summary>From the hero towards the press.</summary>
    Direction _aim;

    /// <summary>Held that way now.</summary>
    Direction? _way;

    /// <summary>Where he goes once it is let go.</summary>
    Grid? _goal;
    double _pressedAt;

    /// <summary>Swipes begin with the same press, and in the camp each click leads somewhere.</summary>
    static bool MaySteer =>
        !SwipeInputSettings.Enabled
        && GameManager.Instance is { CurrentState: not GameManager.GameState.Camp, ActivePlayer.IsDie: false } game
        && !game.InGamePlayPauseCheck()
        && UIManager.Instance is { CurrentOpenPopup: null, IsTransitioning: false }
        && !TutorialManager.Instance.Words.WasJustTappedAway;

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Press;
        input.PointerUp += LetGo;
        input.PointerLost += Lose;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Press;
        input.PointerUp -= LetGo;
        input.PointerLost -= Lose;
        Lose(InputEvent.Mouse);
    }

    void Press(int pointer, Vector2 place)
    {
        if (
            pointer != InputEvent.Mouse
            || !MaySteer
            || Game.Screens.Covers(place)
            || Game.Scenes.Find<NumberNames>()?.Find(place) is not null
            || Game.Drawing.Camera is not { } camera
            || GameManager.Instance.ActivePlayer is not { ThisGrid: { } cell } hero
        )
            return;
        if (WorldSpaceCanvasRoot.InstanceOrNone is { CurrentSpeechBubble: { IsOpen: true } words } bubbles)
            if (words.bubbleRoot.AreaOnCanvas.Contains(place))
            {
                bubbles.HideSpeechBubble();
                return;
            }
        Vector2 at = camera.ToWorld(place);
        Grid? goal = GoalAt(RoomRngKeyUtility.ToGridPos(new(at, 0)));
        if (goal == cell)
            return;
        _aim = PlayerController.ConvertInputToDirection(at - hero.Object.Position - new Vector2(0, Chest));
        _pressedAt = Clock.RealTime;
        if (
            goal is not null
            && GameManager.Instance.CurrentRoom is not null
            && hero.thisController is { IsRestricted: false, IsInDanger: false }
            && GridRepository.Instance.GetManhattanDistance(cell, goal) > 1
        )
            _goal = goal;
        else
            Steer();
    }

    void Steer()
    {
        _goal = null;
        _way = _aim;
        virtualController.BeginDirectionalInput(_aim);
    }

    /// <summary>He may charge at somebody who is far away.</summary>
    protected override void Update()
    {
        if (
            _goal is not null
            && Clock.IsRealOver(_pressedAt + HoldSeconds)
            && GameManager.Instance.CurrentRoom is { HasLivingEnemies: true }
        )
            Steer();
    }

    /// <summary>A gate is taller than its cell: who points above it still means it.</summary>
    static Grid? GoalAt(Vector2Int cell)
    {
        GridRepository cells = GridRepository.Instance;
        Grid? pointed = cells.GetGridAt(cell);
        if (pointed is { IsWalkable: true } or { IsDoorway: true })
            return pointed;
        for (int below = 1; below <= Tallest; below++)
            if (cells.GetGridAt(cell - new Vector2Int(0, below)) is { IsDoorway: true } gate)
                return gate;
        return pointed;
    }

    void LetGo(int pointer, Vector2 place)
    {
        if (pointer != InputEvent.Mouse)
            return;
        (Direction? way, Grid? goal) = (_way, _goal);
        (_way, _goal) = (null, null);
        if (way is { } held)
            virtualController.ReleaseDirectionalInput(held);
        else if (goal is not null && MaySteer && GameManager.Instance.ActivePlayer is { ThisGrid: { } cell } hero)
        {
            hero.thisController.Use(goal);
            VirtualController.TellSent(PlayerController.ConvertInputToDirection(new(goal.x - cell.x, goal.y - cell.y)));
        }
    }

    void Lose(int pointer)
    {
        if (pointer != InputEvent.Mouse)
            return;
        if (_way is not null)
            virtualController.AbortDirectionalInput();
        (_way, _goal) = (null, null);
    }
}
