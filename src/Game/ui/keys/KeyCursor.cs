using System.Numerics;
using Engine;

/// <summary>
/// Lets players with arrow keys or a game pad press all that a finger could. The keys lead a frame from element to
/// element, and the confirming key presses the one in it. Until a key has led it anywhere, the frame lies around the
/// main button of the screen. Where no screen covers the game the arrows lead the hero, and Tab leads the frame. In the
/// camp, where nothing is urgent, the arrows then lead it on, until there is no further button in their direction.
/// This class hears the keys. <see cref="FramePlace"/> knows where the frame lies, and <see cref="KeySteps"/> where it
/// goes next.
/// </summary>
public sealed class KeyCursor : Singleton<KeyCursor>
{
    const float StillWalksSeconds = 0.5f,
        PointerRests = 40;
    const int SliderSteps = 10;

    public required Box frame;

    readonly KeySteps _steps = new();
    readonly KeyFinger _finger = new();
    readonly ButtonsForKeys _buttons = new();
    readonly KeyScroll _scroll = new();
    CursorKeys _keys = null!; // Made when it is created.
    FramePlace _place = null!; // So is this.

    /// <summary>The element that the open screen was last told of.</summary>
    Touchable? _lookedAt;

    /// <summary>The button around the camp to which keys have led the frame last.</summary>
    Touchable? _lastInCamp;

    /// <summary>A direction that was pressed, and waits until the list stands still.</summary>
    Vector2? _pressedWay;

    /// <summary>Where the mouse lay when keys last led the frame.</summary>
    Vector2 _pointerAt;

    /// <summary>The element to which keys have led the frame; null while the frame isn't seen.</summary>
    public Touchable? At => _place.At;

    /// <summary>The button that the confirming key presses before any key has led the frame away from it.</summary>
    public Button? Offered => _place.Offered;

    /// <summary>True while the arrows go around the buttons of the camp. The letters still lead the hero.</summary>
    public bool HoldsHero => _place.IsAroundCamp && At is not null && !_keys.IsWalking;

    static bool IsCampFree =>
        GameManager.Instance.CurrentState == GameManager.GameState.Camp
        && UIManager.Instance.CurrentOpenPopup is null
        && !Game.Current.Screens.Covers(CanvasFit.Middle);

    /// <summary>Lays the frame around the element that is to be pressed next, for players who use keys.</summary>
    public void Offer(Touchable element)
    {
        if (Game.Own<LastHand>().Now == Hand.Keys)
            Point(element);
    }

    /// <summary>
    /// Lays the frame around an element that has appeared by the last press. Once that is gone, the frame returns to
    /// where it was.
    /// </summary>
    public void OfferNext(Touchable element)
    {
        if (At != element)
            _place.Remember();
        Offer(element);
    }

    /// <summary>Picks an element up and holds it over another place, from where the keys can move it on.</summary>
    /// <returns>False as long as one of the two can't be reached.</returns>
    public bool Carry(Touchable element, Touchable onto)
    {
        if (
            _finger.Carried is not null
            || ElementsInReach.PlaceOn(element) is not { } spot
            || ElementsInReach.PlaceOn(onto) is null
        )
            return false;
        Forget();
        if (!_finger.TryTake(element, spot))
            return false;
        Point(onto);
        return true;
    }

    /// <summary>False when nothing was carried.</summary>
    public bool PutBack()
    {
        if (_finger.Carried is not { } carried)
            return false;
        _finger.LetGo();
        Point(carried);
        return true;
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        _keys = new(this, Game.Of<Input>());
        _keys.Confirm.Lost += _finger.LetGo;
        _place = new(frame, _steps);
    }

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Leave;
        input.PointerMoved += LeaveWhenMeant;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Leave;
        input.PointerMoved -= LeaveWhenMeant;
    }

    protected override void SceneLeft() => Forget();

    protected override void Update()
    {
        if (_finger.IsPressing && !_keys.Confirm.IsHeld)
            _finger.Release(ElementsInReach.PlaceOn(_place.Led));
        if (_keys.Confirm.WasPressed)
            Confirm();
        if (_keys.Steps is not 0 and var steps)
            GoOn(steps);
        if (_scroll.Way is { } on)
            Move(on);
        _pressedWay = _keys.TakeWay(Clock, isLed: At is not null) ?? _pressedWay;
        // A list that still looks for its next element would stay wherever it is by now, and show nothing.
        if (_pressedWay is not { } way || _scroll.Way is not null)
            return;
        _pressedWay = null;
        Steer(way);
    }

    protected override void LateUpdate()
    {
        _finger.Look();
        // The next element is found only once the list has its new rows.
        if (_scroll.Way is not null)
            return;
        // A player who comes back from a screen wants to walk.
        bool isCampCovered = !_finger.IsPressing && !IsCampFree;
        if (_place.IsAroundCamp && (isCampCovered || _keys.Leave.WasPressed))
            Forget();
        _place.Return();
        if (_place.Led is { IsAlive: false })
            Forget();
        _place.Follow(isCarrying: _finger.Carried is not null, _buttons);
        TellScreen();
    }

    /// <summary>Tells the open screen when keys have led the frame to another of its elements.</summary>
    void TellScreen()
    {
        if (At == _lookedAt)
            return;
        _lookedAt = At;
        if (At is not { } led)
            return;
        led.Object.Get<Spends>()?.WaitUntilSeen();
        UIManager.Instance.CurrentOpenPopup?.LookAt(led);
    }

    /// <summary>
    /// Hides the frame when the player uses a finger or the mouse instead. What the keys carry is laid down where the
    /// player sees it, unless he reaches for the place from which it was lifted: there he finds it.
    /// </summary>
    void Leave(int pointer, Vector2 place)
    {
        if (
            _finger.Carried is { } carried
            && carried != _place.Led
            && !carried.Object.Need<Box>().AreaOnCanvas.Contains(place)
        )
            Drop();
        else
            Forget();
    }

    /// <summary>
    /// Ignores small movements of the mouse, which typing beside it causes. What the keys carry waits for a press: only
    /// that tells what the player means.
    /// </summary>
    void LeaveWhenMeant(int pointer, Vector2 place)
    {
        if (_finger.Carried is null && _place.Led is not null && Vector2.Distance(place, _pointerAt) > PointerRests)
            Forget();
    }

    void Forget()
    {
        _finger.LetGo();
        _scroll.Stop();
        _pressedWay = null;
        _place.Forget();
    }

    void Point(Touchable? next)
    {
        if (next is null)
            return;
        if (IsCampFree)
            _lastInCamp = next;
        _place.Lead(next, isAroundCamp: IsCampFree);
        _pointerAt = Game.Of<Input>().MousePlace;
        if (ElementsInReach.PlaceOn(next) is { } spot)
            _finger.MoveTo(spot);
    }

    void Confirm()
    {
        // The player pressed before he could see this screen. While it opens, it answers such presses itself.
        if (UIManager.Instance.CurrentOpenPopup is { IsUnread: true } newest)
        {
            if (newest.Stage == PopupStage.Open)
                newest.Nod();
            return;
        }
        if (_finger.Carried is not null)
        {
            Touchable? laidOn = _place.Led;
            Drop();
            if (UIManager.Instance.CurrentOpenPopup?.KeepsKeysWhereLaid == true)
                Point(laidOn);
        }
        else if (Offered is { IsInReach: true } offered)
            offered.Press();
        else if (At is not { } element)
            PressMainButton();
        else if (element is not Slider && ElementsInReach.PlaceOn(element) is { } spot)
            _finger.Press(element, spot);
    }

    /// <summary>Lays down what is carried. Laid down where it was picked up, it is put back and tapped.</summary>
    void Drop()
    {
        if (_place.Led == _finger.Carried && ElementsInReach.PlaceOn(_place.Led) is { } spot)
        {
            PutBack();
            _finger.Tap(spot);
            return;
        }
        _finger.LayDown(ElementsInReach.PlaceOn(_place.Led) ?? _place.Area.Middle);
        // From now on the frame lies around the main button.
        Forget();
    }

    void PressMainButton()
    {
        if (_buttons.FindMain() is not { } button)
        {
            ConfirmWithoutMainButton();
            return;
        }
        // The press only brings the frame there, or to the way out.
        if (Spends.MustBeAimedAt(button))
        {
            Point(ButtonsForKeys.WayOut ?? button);
            return;
        }
        UIManager.Instance.CurrentOpenPopup?.OfferedToKeys = button;
        button.Press();
    }

    void ConfirmWithoutMainButton()
    {
        if (!Game.Screens.Covers(CanvasFit.Middle))
            GameManager.Instance.ActivePlayer?.thisController.Speak();
        else if (!_buttons.HasMain)
            Begin(new(0, -1));
        else
            UIManager.Instance.CurrentOpenPopup?.RefuseKey();
    }

    /// <summary>Leads the frame on or back by so many buttons, in the order of reading.</summary>
    void GoOn(int steps)
    {
        if (_finger.Carried is not null)
            return;
        _scroll.Stop();
        if (!IsCampFree)
        {
            Point(_steps.After(At, steps));
            return;
        }
        CampKeys.Learn();
        // A player who comes back from a screen goes on from its door, and not from the first one.
        Touchable? begin =
            At is not null ? null
            : ElementsInReach.PlaceOn(_lastInCamp) is not null ? _lastInCamp
            : FixedCanvasManager.Instance.Camp.FirstForKeys;
        Point(begin ?? _steps.After(At, steps, isInHalves: true));
    }

    void Steer(Vector2 way)
    {
        Touchable? before = _place.Led;
        if (HoldsHero)
        {
            Move(way);
            // No button lies there, so the arrows lead the hero again.
            if (_place.Led == before && _scroll.Way is null)
                Forget();
            return;
        }
        SceneObject? cover = Game.Screens.Under(CanvasFit.Middle);
        // Without a screen the arrows lead the hero, and some screens use them for something else.
        bool isForHeroOrScreen = cover is null || cover.GetInParents<ISteered>()?.Steer(way, At) == true;
        if (isForHeroOrScreen)
        {
            // The screen may have led the frame on by itself.
            if (_place.Led == before)
                Forget();
            return;
        }
        if (At is null && Offered is null)
            Begin(way);
        else if (At is Slider slider && way.X != 0)
            slider.Set(slider.value + way.X * (slider.most - slider.least) / SliderSteps);
        else
        {
            // A player who was still walking when the screen came doesn't mean another button.
            bool isMeant = Offered is null || Clock.IsRealOver(_place.OfferedAt + StillWalksSeconds);
            Point(Offered);
            if (isMeant)
                Move(way);
        }
    }

    /// <summary>Lays the frame around the main button, or else where the screen wants it.</summary>
    void Begin(Vector2 way)
    {
        Button? main = _buttons.FindMain();
        // Where any key presses the main button, a player who presses an arrow doesn't mean another one.
        if (main is not null && ButtonsForKeys.IsAnyKey(main))
            return;
        Point(main ?? UIManager.Instance.CurrentOpenPopup?.FirstForKeys ?? _steps.First(way));
    }

    void Move(Vector2 way)
    {
        Touchable at = _place.Led!; // Whoever calls this has laid the frame around an element before.
        ScrollView? list = at.Object.GetInParents<ScrollView>();
        // Brings the new rows of the last scroll to their places.
        if (_scroll.Way is not null)
            list?.content.LayoutNow();
        Touchable? carried = _finger.Carried;
        var step = new KeyStep(at, _place.Area, way, _keys.IsRepeated);
        Touchable? next = carried is null ? _steps.Next(step) : _steps.NextPlace(carried, step);
        // The list may go on in that direction, so it is scrolled before the frame leaves it.
        if (list is not null && carried is null && next?.Object.IsIn(list.Object) != true)
        {
            if (_scroll.TryGoOn(list, way, _place))
                return;
            // The frame leaves the list from where it lay, or stays there. From beyond the edge of the list, everything
            // on the screen would lie that way.
            if (_scroll.HasSearched)
            {
                _steps.Forget();
                step = step with { From = _place.Area };
                next = _steps.Next(step) ?? (_scroll.IsBack ? _steps.Nearest(_place.Area) : null);
            }
        }
        _scroll.Stop();
        if (carried is null && _steps.TryRead(step, next))
            return;
        Point(next);
    }
}
