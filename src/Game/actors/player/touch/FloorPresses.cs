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

    /// <summary>How far beside a foe a click still means it, in cells, since foes hop about.</summary>
    const float Rim = 0.15f;

    /// <summary>All but large bosses are narrower, also giants. In cells.</summary>
    const float LeastOfBoss = 2.75f;

    /// <summary>How far apart two clicks in one flurry of blows may lie, in cells.</summary>
    const float SamePlace = 0.75f;

    /// <summary>How far a hand trembles that stays where it is, on the canvas.</summary>
    const float Trembles = 12;

    /// <summary>
    /// How long ago the player saw what he clicks on. In a fight the view moves by fits and starts; on a calm walk it
    /// glides, and the hand goes with it.
    /// </summary>
    const float HandSeconds = 0.2f;

    /// <summary>
    /// How long a click still means a foe that has fallen or moved on. Shots need their time, too, so this counts from
    /// there and not from the blow.
    /// </summary>
    const float GoneSeconds = 0.4f;

    public required VirtualController virtualController;

    readonly Queue<(double At, Vector2 Place)> _views = new();
    (Direction Way, Grid Goal, Ref<Enemy>? Foe, double At)? _press;

    /// <summary>The foe that was clicked on last, and where in the world.</summary>
    Ref<Enemy> _struck;
    Vector2 _struckAt;

    /// <summary>Who has just fallen, where that was seen, and when. One shot may fell several.</summary>
    readonly List<(Ref<Enemy> Foe, Area Look, Grid? Cell, double At)> _fallen = [];

    /// <summary>
    /// Where the last click was on the canvas, and the foe or the cell of the wall for which it was; null for anything
    /// else.
    /// </summary>
    Vector2 _clickedAt;
    Ref<Enemy>? _fought;
    Grid? _hewn;

    /// <summary>Swipes begin with the same press, and in the camp each click leads somewhere.</summary>
    static bool MaySteer =>
        !SwipeInputSettings.Enabled
        && GameManager.Instance is { CurrentState: not GameManager.GameState.Camp, ActivePlayer.IsDie: false } game
        && !game.InGamePlayPauseCheck()
        && UIManager.Instance is { CurrentOpenPopup: null, IsTransitioning: false }
        && !TutorialManager.Instance.Words.WasJustTappedAway;

    static bool MayFight => GameManager.Instance.CurrentRoom is not { HasLivingEnemies: false };

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Press;
        input.PointerUp += LetGo;
        input.PointerLost += Lose;
        EventManager events = EventManager.Instance;
        events.OnEnemyDied += Remember;
        events.OnRoomExit += LeaveRoom;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Press;
        input.PointerUp -= LetGo;
        input.PointerLost -= Lose;
        EventManager events = EventManager.Instance;
        events.OnEnemyDied -= Remember;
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
            at = now;
        if (MayFight && _views.TryPeek(out (double At, Vector2 Place) seen))
            at += seen.Place - camera.Object.Position;
        // Who clicks beside his hero wants to get away, though the hero was seen there a moment ago. Only the second
        // half of a double click still means the cell to which he is on his way.
        if (IsOnlyHimself(at, cell) && !(isSame && hero.MoveSystem.IsMoving))
            at = now;
        Grid? refuge = RefugeAt(at, cell, isSame),
            hewn = isSame ? StillHewn(hero, cell) : null;
        Ref<Enemy>? meant = refuge is null ? ChooseFoe(at, now, cell, isSame) : null;
        _fought = meant;
        Grid? foot = refuge ?? meant?.Now?.ThisGrid ?? hewn,
            thing = foot ?? SeenThings.At(at);
        // Scenery answers at once: the hero may be far away, or stand where it reaches up to.
        if (thing is null)
            SeenThings.SceneryAt(at)?.Knock();
        if ((thing ?? GroundAt(at)) is not { } goal)
            return;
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
        // Held down, the press charges at the foe who is seen there, though a short one leads past him.
        bool isPastFoe = refuge is not null && GridRepository.Instance.GetManhattanDistance(cell, refuge) > 1;
        Grid aimed = (isPastFoe ? FoeAt(at, cell)?.ThisGrid : null) ?? goal;
        Vector2 aim = foot is null
            ? at - hero.Object.Position - new Vector2(0, Chest)
            : new(aimed.x - cell.x, aimed.y - cell.y);
        Direction way = goal == cell ? hero.thisController.Ahead : PlayerController.ConvertInputToDirection(aim);
        _press = (way, goal, meant, Clock.RealTime);
        virtualController.BeginDirectionalInput(way);
    }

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
        GridRepository.Instance.CellAt(at) == hero && (DangerArea.LiesOn(hero) || FoeAt(at, hero) is null);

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
        bool isUnderBoss = !isSame && FoeAt(at, hero) is { } foe && foe.Renderer.Bounds.Size.X > LeastOfBoss,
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

    /// <summary>
    /// The foe that the click means; null for none. One that is seen there is noted for the next click.
    /// </summary>
    /// <param name="now">A foe that the mouse has followed until now is meant, too.</param>
    Ref<Enemy>? ChooseFoe(Vector2 at, Vector2 now, Grid hero, bool isSame)
    {
        if (isSame && _fought?.Now is { IsDie: false } fought && PlayerController.SideOf(fought, hero) is not null)
            return fought;
        if ((FoeAt(at, hero) ?? FoeAt(now, hero)) is { } seen)
        {
            (_struck, _struckAt) = (seen, at);
            return seen;
        }
        // The foe has just stepped aside, or fallen: then this was one blow too many, and leads nowhere.
        if (MayFight && Game.Own<HeroBlows>().StillStrike)
        {
            if (isSame && _fought is not null)
                return _fought;
            if (Vector2.Distance(at, _struckAt) < SamePlace)
                return _struck;
        }
        Grid? pointed = GridRepository.Instance.CellAt(at);
        // Where the last one fell, a click is a step, but nobody means to go into lava.
        if (!MayFight && pointed is not { IsTrapped: true })
            return null;
        foreach ((Ref<Enemy> foe, Area look, Grid? cell, double fellAt) in _fallen)
            if (
                !Clock.IsRealOver(fellAt + GoneSeconds)
                && (pointed == cell || !IsWayOut(hero, pointed) && Hits(look, at))
            )
                return foe;
        return null;
    }

    void Remember(Enemy fallen)
    {
        _fallen.RemoveAll(one => Clock.IsRealOver(one.At + GoneSeconds));
        Grid? cell = GridRepository.Instance.CellAt(fallen.Object.Position);
        _fallen.Add((fallen, fallen.Renderer.Bounds, cell, Clock.RealTime));
    }

    /// <summary>
    /// The foe at which the player points, or which has just left that place. Foes are taller than their cells; of
    /// several it is the one that he hits best.
    /// </summary>
    static Enemy? FoeAt(Vector2 at, Grid hero)
    {
        const int Near = 3;
        Grid? pointed = GridRepository.Instance.CellAt(at);
        Enemy? found = null;
        float least = float.PositiveInfinity;
        foreach (Grid cell in new CellSquare(pointed, Near))
        {
            if (cell.GridEntity is not Enemy foe || !RoomController.IsEnemyValidCombatTarget(foe))
                continue;
            Area seen = foe.Renderer.Bounds;
            float far = Vector2.Distance(at, seen.Middle);
            bool isHit =
                Hits(seen, at)
                || foe.PrevGrid == pointed && foe.MoveSystem.HasMovedWithin(IsWayOut(hero, pointed) ? 0 : GoneSeconds);
            if (far < least && isHit)
                (found, least) = (foe, far);
        }
        return found;
    }

    /// <summary>
    /// A click beside the hero may want to get away, into the gap that a foe has left, and out of the red the next one,
    /// too. Nobody flees into lava.
    /// </summary>
    static bool IsWayOut(Grid hero, Grid? pointed)
    {
        if (pointed is not { IsTrapped: false })
            return false;
        int distance = GridRepository.Instance.GetManhattanDistance(hero, pointed);
        bool isSafe = !DangerArea.LiesOn(pointed);
        return DangerArea.LiesOn(hero)
            ? distance <= 1 || distance == 2 && isSafe && pointed.IsFree
            : distance <= 1 && isSafe;
    }

    static bool Hits(Area seen, Vector2 at) => Vector2.Distance(at, Vector2.Clamp(at, seen.Least, seen.Most)) <= Rim;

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
            || Clock.IsRealOver(since + PlayerController.SlowTapSeconds) && MayFight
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
}
