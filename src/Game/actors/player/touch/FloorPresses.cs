using System.Numerics;
using Engine;

/// <summary>
/// Steers the hero by the mouse. A click sends him to a foe, which he strikes once, to a thing, which he uses, or to a
/// cell. A press that is held charges that way, as a key does, and turns with the mouse; on the hero himself it charges
/// the way he looks. What was clicked on, <see cref="ClickReader"/> finds out.
/// </summary>
public sealed class FloorPresses : Component
{
    /// <summary>A mouse that has moved so far was moved on purpose, in canvas units. Hands tremble.</summary>
    const float Moved = 24;

    public required VirtualController virtualController;

    readonly ClickReader _reader = new();

    /// <summary>The press that is held, and where and at what real time it began; null for none.</summary>
    (Direction Way, ClickMeaning Click, Vector2 Place, double At)? _press;

    /// <summary>Where the mouse was when the press that is held was aimed last.</summary>
    Vector2 _aimedFrom;

    /// <summary>
    /// Not where swipes steer, which begin with the same press, and not in the camp, which has clicks of its own.
    /// </summary>
    static bool MaySteer =>
        !SwipeInputSettings.Enabled
        && GameManager.Instance is { CurrentState: not GameManager.GameState.Camp, ActivePlayer.IsDie: false } game
        && !game.InGamePlayPauseCheck()
        && UIManager.Instance is { CurrentOpenPopup: null, IsTransitioning: false }
        && !TutorialManager.Instance.Taps.HasJustEndedLine;

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Press;
        input.PointerUp += LetGo;
        input.PointerLost += Lose;
        EventManager.Instance.OnRoomExit += LeaveRoom;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Press;
        input.PointerUp -= LetGo;
        input.PointerLost -= Lose;
        EventManager.Instance.OnRoomExit -= LeaveRoom;
        Abort();
        _reader.ForgetViews();
    }

    protected override void LateUpdate()
    {
        if (Game.Drawing.Camera is not { } camera)
            return;
        _reader.RememberView(camera);
        if (_press is { } press && WayToMouse(camera, press.At) is { } way && virtualController.TryTurn(press.Way, way))
            _press = press with { Way = way };
    }

    /// <summary>
    /// The way in which a hero who charges has to turn: to the foe who is under the mouse by now, or else to where the
    /// mouse has moved. Null if it rests, since the view may move under it, and that turns nobody.
    /// </summary>
    Direction? WayToMouse(Camera camera, double since)
    {
        if (GameManager.Instance.ActivePlayer is not { thisController.isCharging: true, ThisGrid: { } cell } hero)
            return null;
        Vector2 place = Game.Of<Input>().MousePlace,
            seen = camera.ToWorld(place);
        Grid? foe = SeenFoes.StandingAt(seen)?.ThisGrid;
        // A slow click out of the red may be on a face, and isn't over yet.
        if (
            (foe is null || !Clock.IsRealOver(since + PlayerController.SlowTapSeconds))
            && Vector2.Distance(place, _aimedFrom) <= Moved
        )
            return null;
        _aimedFrom = place;
        return PlayerController.ConvertInputToDirection(ClickReader.AimAt(foe, seen, hero, cell));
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
        bool wereWordsThere = TryHideWords(place);
        if (_reader.Read(place, camera, hero, cell) is not { } click)
            return;
        // Behind the words the hero walks and strikes, but he uses nothing that the player couldn't see.
        if (wereWordsThere && SeenThings.LookOf(click.Goal) is not null)
            return;
        bool isOnHero = click.Goal == cell;
        // A lesson that teaches to walk would take this press for a step.
        if (isOnHero && !TutorialManager.Instance.IsHoldInputAllowedInTutorial)
        {
            hero.thisController.Use(cell);
            return;
        }
        Direction way =
            isOnHero ? hero.thisController.Ahead
            // He charges where he is by then.
            : hero.thisController.Intents.End is { } next && next != cell && click.Foe?.Now?.ThisGrid is { } foe
                ? PlayerController.WayTo(next, foe)
            : PlayerController.ConvertInputToDirection(click.ChargeAim);
        _press = (way, click, place, Clock.RealTime);
        _aimedFrom = place;
        virtualController.BeginDirectionalInput(way);
        if (click.Foe is null)
            hero.thisController.Presses.PointAt(click.Goal);
    }

    /// <summary>Closes a speech bubble that was clicked on. False when there was none.</summary>
    static bool TryHideWords(Vector2 place)
    {
        if (
            WorldSpaceCanvasRoot.InstanceOrNone is not { CurrentSpeechBubble: { IsOpen: true } words } bubbles
            || !words.bubbleRoot.AreaOnCanvas.Contains(place)
        )
            return false;
        bubbles.HideSpeechBubble();
        return true;
    }

    void LetGo(int pointer, Vector2 place)
    {
        if (pointer != InputEvent.Mouse || _press is not { } press)
            return;
        _press = null;
        Player? hero = GameManager.Instance.ActivePlayer;
        Grid? refuge = RefugeFromCharge(hero, place, press.Place, press.Click.Goal);
        PlayerController? clicked =
            hero is not null && (refuge is not null || !HasCharged(hero, press.At)) ? hero.thisController : null;
        // A charge that was let go is no click, and would make what is seen there sound.
        ClickMeaning? click =
            clicked is null || refuge is not null ? null : MeaningAtEnd(hero, place, press.Place, press.Click);
        clicked?.Presses.Spend();
        virtualController.ReleaseDirectionalInput(press.Way);
        if (clicked is null || !MaySteer)
            return;
        if (refuge is not null)
            clicked.Use(refuge);
        else if (click is { Foe: { } foe, Goal: var stood })
            clicked.Hunt(foe, press.At, stood);
        else if (click is { HasOpened: false, Goal: var goal })
            clicked.Use(goal, press.At);
        else
            clicked.Hunt(default);
    }

    /// <summary>
    /// What a slow click means. If the player has moved the mouse meanwhile, that is what is there now; null where
    /// there is no floor, or a button before it. A quick hand is already on its way to the next click.
    /// </summary>
    ClickMeaning? MeaningAtEnd(Player? hero, Vector2 place, Vector2 pressedAt, ClickMeaning pressed) =>
        Vector2.Distance(place, pressedAt) > Moved
        && hero is { ThisGrid: { } cell, thisController.isCharging: true }
        && Game.Drawing.Camera is { } camera
            ? Game.Screens.Covers(place)
                ? null
                : _reader.Read(place, camera, hero, cell)
            : pressed;

    /// <summary>
    /// The cell onto which a charging hero gets away, since the player has let go over it; null for none. A charge that
    /// would hit somebody now counts for more, unless he has moved the mouse there.
    /// </summary>
    Grid? RefugeFromCharge(Player? hero, Vector2 place, Vector2 pressedAt, Grid pressedOn)
    {
        if (
            hero is not { ThisGrid: { } cell, thisController: { isCharging: true } keys }
            || Game.Drawing.Camera is not { } camera
            || _reader.FindRefuge(place, camera, cell) is not { } refuge
        )
            return null;
        bool isMeant = refuge != pressedOn && Vector2.Distance(place, pressedAt) > Moved,
            // Two steps away a mouse that rests may be on the face of a foe.
            isBeside = GridRepository.Instance.GetManhattanDistance(cell, refuge) == 1,
            hits = (hero.IsHoldChannelActive || keys.IsChargeSkillReadyToRelease()) && hero.ReachesFoe;
        return isMeant || isBeside && !hits ? refuge : null;
    }

    /// <summary>Whether the press was held to charge, and wasn't only a slow click.</summary>
    bool HasCharged(Player hero, double since)
    {
        if (!hero.thisController.isCharging)
            return false;
        if (hero.IsHoldChannelActive || hero.thisController.IsChargeSkillReadyToRelease())
            return true;
        // Where no foe is left nobody means to charge, however long the press was.
        return SeenFoes.MayBeLeft && Clock.IsRealOver(since + PlayerController.SlowTapSeconds);
    }

    /// <summary>The clicked cell lies in the room that the hero has left.</summary>
    void LeaveRoom(Room room) => Abort();

    void Lose(int pointer)
    {
        if (pointer == InputEvent.Mouse)
            Abort();
    }

    void Abort()
    {
        if (_press is null)
            return;
        _press = null;
        virtualController.AbortDirectionalInput();
    }
}
