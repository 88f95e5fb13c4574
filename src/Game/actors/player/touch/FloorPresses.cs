using System.Numerics;
using Engine;

/// <summary>
/// A click into the room sends the hero there, fight or not: to a foe, which he strikes once, to a thing, which he
/// uses, or to a cell. Held down it charges that way, as a key does, and on the hero himself where he looks.
/// </summary>
public sealed class FloorPresses : Component
{
    /// <summary>How high the hero's chest is, in cells. The way to what is pointed at counts from there.</summary>
    const float Chest = 0.3f;

    /// <summary>All but large bosses are narrower, also giants. In cells.</summary>
    const float LeastOfBoss = 2.75f;

    /// <summary>How far a hand trembles that stays where it is, on the canvas.</summary>
    const float Trembles = 12;

    /// <summary>
    /// How long ago the player saw what he clicks on. In a fight the view moves by fits and starts; on a calm walk it
    /// glides, and the hand goes with it.
    /// </summary>
    const float HandSeconds = 0.2f;

    public required VirtualController virtualController;

    readonly Queue<(double At, Vector2 Place)> _views = new();
    readonly ClickedFoes _foes = new();
    (Direction Way, Grid Goal, Ref<Enemy>? Foe, double At)? _press;

    /// <summary>
    /// Where the last click was on the canvas, and the cell of the wall for which it was; null for none.
    /// </summary>
    Vector2 _clickedAt;
    Grid? _hewn;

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
        EventManager events = EventManager.Instance;
        events.OnEnemyDied += _foes.Remember;
        events.OnRoomExit += LeaveRoom;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Press;
        input.PointerUp -= LetGo;
        input.PointerLost -= Lose;
        EventManager events = EventManager.Instance;
        events.OnEnemyDied -= _foes.Remember;
        events.OnRoomExit -= LeaveRoom;
        Lose(InputEvent.Mouse);
        _views.Clear();
    }

    protected override void LateUpdate()
    {
        if (Game.Drawing.Camera is not { } camera)
            return;
        _views.Enqueue((Clock.RealTime, camera.Object.Position));
        while (Clock.IsRealOver(_views.Peek().At + HandSeconds))
            _views.Dequeue();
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
        bool wereWordsThere = TryHideWords(place),
            isSame = NoteClick(place);
        Vector2 now = camera.ToWorld(place),
            at = WhereSeen(now, camera, hero, cell, isSame);
        if (Read(at, now, hero, cell, isSame) is not { } click)
            return;
        Grid goal = click.Goal;
        // Behind the words the hero walks and strikes, but he uses nothing that the player couldn't see.
        if (wereWordsThere && SeenThings.LookOf(goal) is not null)
            return;
        if (goal != _hewn)
            _hewn = goal.GridEntity is Wall ? goal : null;
        // A lesson that teaches to walk would take it for a step.
        if (goal == cell && !TutorialManager.Instance.IsHoldInputAllowedInTutorial)
        {
            hero.thisController.Use(cell);
            return;
        }
        Direction way =
            goal == cell ? hero.thisController.Ahead : PlayerController.ConvertInputToDirection(click.ChargeAim);
        _press = (way, goal, click.Foe, Clock.RealTime);
        virtualController.BeginDirectionalInput(way);
    }

    /// <summary>The place in the world that the player saw under the mouse when he made up his mind.</summary>
    Vector2 WhereSeen(Vector2 now, Camera camera, Player hero, Grid cell, bool isSame)
    {
        Vector2 at = now;
        if (ClickedFoes.MayBeLeft && _views.TryPeek(out (double At, Vector2 Place) seen))
            at += seen.Place - camera.Object.Position;
        // Who clicks beside his hero wants to get away, though the hero was seen there a moment ago. Only the second
        // half of a double click still means the cell to which he is on his way.
        return IsOnlyHimself(at, cell) && !(isSame && hero.MoveSystem.IsMoving) ? now : at;
    }

    /// <summary>
    /// What the click means; null where there is no floor. Scenery that it hits answers at once: the hero may be far
    /// away, or stand where it reaches up to.
    /// </summary>
    Meaning? Read(Vector2 at, Vector2 now, Player hero, Grid cell, bool isSame)
    {
        if (RefugeAt(at, cell, isSame) is { } refuge)
        {
            _foes.ChooseNone();
            // Held down, the press charges at the foe who is seen there, though a short one leads past him.
            bool isPastFoe = GridRepository.Instance.GetManhattanDistance(cell, refuge) > 1;
            Grid? charged = isPastFoe ? ClickedFoes.At(at, cell)?.ThisGrid : null;
            return new(refuge, null, Aim(cell, charged ?? refuge));
        }

        Ref<Enemy>? foe = _foes.Choose(at, now, cell, isSame);
        Grid? struck = foe?.Now?.ThisGrid ?? (isSame ? StillHewn(hero, cell) : null);
        if (struck is not null)
            return new(struck, foe, Aim(cell, struck));

        Grid? thing = SeenThings.At(at);
        if (thing is null)
            SeenThings.SceneryAt(at)?.Knock();
        Vector2 fromChest = at - hero.Object.Position - new Vector2(0, Chest);
        return (thing ?? GroundAt(at)) is { } goal ? new(goal, foe, fromChest) : null;
    }

    static Vector2 Aim(Grid from, Grid to) => new(to.x - from.x, to.y - from.y);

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

    /// <summary>
    /// Notes where the click was. True when the mouse hasn't moved since the last one: then the same is still meant,
    /// though the view has followed the hero to the foe or the wall that he strikes, and something else lies there now.
    /// </summary>
    bool NoteClick(Vector2 place)
    {
        bool isSame = Vector2.Distance(place, _clickedAt) < Trembles;
        _clickedAt = place;
        if (!isSame)
            Game.Own<RestingHands>().LookUp();
        return isSame;
    }

    /// <summary>Foes' pictures reach into the hero's cell. They don't count while something lands there.</summary>
    static bool IsOnlyHimself(Vector2 at, Grid hero) =>
        GridRepository.Instance.CellAt(at) == hero && (DangerArea.LiesOn(hero) || ClickedFoes.At(at, hero) is null);

    /// <summary>The wall, or where it stood; also the one of which he was told that it bars his way.</summary>
    Grid? StillHewn(Player hero, Grid cell)
    {
        Grid? wall = _hewn ?? hero.thisController.Bar;
        return wall is not null && GridRepository.Instance.GetManhattanDistance(cell, wall) == 1 ? wall : null;
    }

    /// <summary>
    /// The nearest safe cell for a hero at whose feet something is about to land; null for any other. A click there is
    /// a step out of it, whoever reaches into that cell or was struck there a moment ago.
    /// </summary>
    static Grid? RefugeAt(Vector2 at, Grid hero, bool isSame)
    {
        GridRepository cells = GridRepository.Instance;
        if (!DangerArea.LiesOn(hero) || cells.CellAt(at) is not { IsFree: true } refuge || DangerArea.LiesOn(refuge))
            return null;
        if (cells.GetManhattanDistance(hero, refuge) == 1)
            return refuge;
        // A boss covers so much floor that nobody could flee beside him. Whoever strikes on there means the boss.
        bool isUnderBoss = !isSame && ClickedFoes.At(at, hero) is { } foe && foe.Renderer.Bounds.Size.X > LeastOfBoss,
            isNextStep = false;
        foreach (Vector2Int side in Grid.Sides)
        {
            if (cells.GetGridAt(hero.pos + side) is not { IsFree: true } beside)
                continue;
            if (!isUnderBoss && !DangerArea.LiesOn(beside))
                return null;
            isNextStep |= cells.GetManhattanDistance(beside, refuge) == 1;
        }
        return isNextStep ? refuge : null;
    }

    /// <summary>The arch of a gate reaches far into the wall, and a player who points at it means the gate.</summary>
    static Grid? GroundAt(Vector2 at)
    {
        const int Tallest = 2;
        const float Aside = 0.6f;
        GridRepository cells = GridRepository.Instance;
        Grid? pointed = cells.CellAt(at);
        if (pointed is { IsWalkable: true })
            return pointed;
        for (int below = 0; below <= Tallest; below++)
            foreach (float aside in (ReadOnlySpan<float>)[0, -Aside, Aside])
                if (cells.CellAt(at + new Vector2(aside, -below)) is { IsDoorway: true } gate)
                    return gate;
        return pointed;
    }

    void LetGo(int pointer, Vector2 place)
    {
        if (pointer != InputEvent.Mouse || _press is not { } press)
            return;
        _press = null;
        PlayerController? clicked =
            GameManager.Instance.ActivePlayer is { } hero && !HasCharged(hero, press.At) ? hero.thisController : null;
        clicked?.TakeBackCharge();
        virtualController.ReleaseDirectionalInput(press.Way);
        if (clicked is null || !MaySteer)
            return;
        if (press.Foe is { } foe)
            clicked.Hunt(foe);
        else
            clicked.Use(press.Goal);
    }

    /// <summary>Where no foe is left nobody means to charge, however long he presses.</summary>
    bool HasCharged(Player hero, double since) =>
        hero.thisController.isCharging
        && (
            hero.IsHoldChannelActive
            || hero.thisController.IsChargeSkillReadyToRelease()
            || Clock.IsRealOver(since + PlayerController.SlowTapSeconds) && ClickedFoes.MayBeLeft
        );

    /// <summary>Its cell lies in the room that the hero has left.</summary>
    void LeaveRoom(Room room) => Lose(InputEvent.Mouse);

    void Lose(int pointer)
    {
        if (pointer != InputEvent.Mouse || _press is null)
            return;
        _press = null;
        virtualController.AbortDirectionalInput();
    }

    /// <summary>What a click means.</summary>
    /// <param name="Goal">The cell to which it leads, or whose thing or wall the hero uses.</param>
    /// <param name="Foe">Whom he strikes instead, who may have fallen meanwhile; null for nobody.</param>
    /// <param name="ChargeAim">Where a held press charges, seen from the hero.</param>
    readonly record struct Meaning(Grid Goal, Ref<Enemy>? Foe, Vector2 ChargeAim);
}
