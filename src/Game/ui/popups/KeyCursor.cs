using System.Numerics;
using Engine;

/// <summary>
/// A finger made of keys. Arrows or a game pad lead a frame through whatever lies in front of the game, and confirming
/// presses what is in it. Until a key leads it, players with keys see it around the main button. Where nothing covers
/// the game the arrows are the hero's; there Tab goes from button to button. In the camp, which can wait, the arrows go
/// on from there until they lead out of the buttons.
/// </summary>
public sealed class KeyCursor : Singleton<KeyCursor>
{
    const float StillWalksSeconds = 0.5f,
        Margin = 14,
        LeastScroll = 120,
        PointerRests = 40,
        DoubtSeconds = 0.25f,
        DoubtBy = 0.06f;
    const int SliderSteps = 10,
        MostScrolls = 12;

    public required Box frame;

    readonly ElementsInReach _reach = new();
    readonly KeyFinger _finger = new();
    readonly ButtonsForKeys _buttons = new();
    readonly List<Touchable> _left = [];
    CursorKeys _keys = null!; // Made when it is created.
    Touchable? _at,
        _lookedAt,
        _doubted;
    Button? _offered;
    Area _from;
    Vector2 _scrolling,
        _pointerAt;
    double _offeredAt;
    int _scrolls;
    bool _isAroundCamp;

    static Vector2 Middle => new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;

    /// <summary>The element to which keys have led the frame; null while the frame isn't seen.</summary>
    public Touchable? At => frame.Object.IsOn && _offered is null ? _at : null;

    /// <summary>The button that the confirming key presses before any key has led the frame away from it.</summary>
    public Button? Offered => _offered;

    /// <summary>True while the arrows go around the buttons of the camp. The letters still lead the hero.</summary>
    public bool HoldsHero => _isAroundCamp && At is not null && !_keys.IsWalking;

    static bool IsCampFree =>
        GameManager.Instance.CurrentState == GameManager.GameState.Camp
        && UIManager.Instance.CurrentOpenPopup is null
        && !Game.Current.Screens.Covers(Middle);

    /// <summary>Lays the frame around the element that is to be pressed next, for players who use keys.</summary>
    public void Offer(Touchable element)
    {
        if (Game.Own<LastHand>().Now == Hand.Keys)
            Point(element);
    }

    /// <summary>
    /// Lays the frame around an element that the last press has brought. Once that is gone, the frame returns.
    /// </summary>
    public void OfferNext(Touchable element)
    {
        if (At is { } before && before != element)
            _left.Add(before);
        Offer(element);
    }

    /// <summary>
    /// Takes an element into the hand and holds it over another place, from where the keys move it on.
    /// </summary>
    /// <returns>False as long as one of the two can't be reached.</returns>
    public bool Carry(Touchable element, Touchable onto)
    {
        if (
            _finger.Carried is not null
            || ElementsInReach.PlaceOn(element) is not { } place
            || ElementsInReach.PlaceOn(onto) is null
        )
            return false;
        Forget();
        if (!_finger.TryTake(element, place))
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
        if (IsAlive)
            _keys = new(this, Game.Of<Input>());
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
            _finger.Release(ElementsInReach.PlaceOn(_at));
        if (_keys.Confirm.WasPressed)
            Confirm();
        if (_keys.Steps is not 0 and var steps)
            Read(steps);
        if (_scrolling != default)
            Move(_scrolling);
        if (_keys.TakeWay(Clock, isLed: At is not null) is not { } way)
            return;
        _scrolling = default;
        _scrolls = 0;
        Steer(way);
    }

    protected override void LateUpdate()
    {
        _finger.Look();
        if (_scrolling != default)
            return;
        // A player who comes back from a screen wants to walk.
        bool isCampCovered = !_finger.IsPressing && !IsCampFree;
        if (_isAroundCamp && (isCampCovered || _keys.Leave.WasPressed))
            Forget();
        // The framed element has gone with its screen, so the frame returns to the one before.
        while (_at is { IsActive: false } && _left.Count > 0)
        {
            _at = _left[^1];
            _left.RemoveAt(_left.Count - 1);
        }
        if (_at is { IsAlive: false })
            Forget();
        bool isLed = ElementsInReach.PlaceOn(_at) is not null;
        Button? offered = isLed || _finger.Carried is not null ? null : _buttons.Offer();
        if (offered != _offered)
        {
            _offered = offered;
            _offeredAt = Clock.RealTime;
        }
        Touchable? framed = isLed ? _at : _offered;
        frame.Object.IsOn = framed is not null;
        if (framed is not null)
            Lay(framed);
        if (At == _lookedAt)
            return;
        _lookedAt = At;
        if (At is not { } led)
            return;
        led.Object.Get<Spends>()?.WaitUntilSeen();
        UIManager.Instance.CurrentOpenPopup?.LookAt(led);
    }

    void Lay(Touchable element)
    {
        _from = ElementsInReach.AreaOf(element);
        Area area = ElementsInReach.SeenAreaOf(element);
        // All sides of the frame are seen, also around an element that reaches out of the window.
        Area seen = new Area(area.Least - new Vector2(Margin), area.Size + new Vector2(2 * Margin)).Cut(
            Game.Screens.Window
        );
        frame.size = seen.Size;
        frame.Shift = seen.Middle - Middle;
    }

    /// <summary>
    /// Ends the keys' turn when a finger or the mouse comes. What they carry is laid down where it is seen.
    /// </summary>
    void Leave(int pointer, Vector2 place)
    {
        if (_finger.Carried is not null && _finger.Carried != _at)
            Drop();
        else
            Forget();
    }

    /// <summary>A mouse trembles when somebody types beside it.</summary>
    void LeaveWhenMeant(int pointer, Vector2 place)
    {
        if (_at is not null && Vector2.Distance(place, _pointerAt) > PointerRests)
            Leave(pointer, place);
    }

    void Forget()
    {
        _finger.LetGo();
        _at = null;
        _offered = null;
        _scrolling = default;
        frame.Object.IsOn = false;
        _isAroundCamp = false;
        _left.Clear();
    }

    void Point(Touchable? next)
    {
        if (next is null)
            return;
        // The frame returns to the old element as soon as the screen in front of that is gone.
        if (_at is { IsActive: true } && At is null)
            _left.Add(_at);
        _at = next;
        _offered = null;
        _doubted = null;
        _isAroundCamp = IsCampFree;
        _pointerAt = Game.Of<Input>().MousePlace;
        for (
            ScrollView? list = next.Object.GetInParents<ScrollView>();
            list is not null;
            list = list.Object.Parent?.GetInParents<ScrollView>()
        )
            list.Show(next.Object.Need<Box>());
        frame.Object.IsOn = true;
        Lay(next);
        if (ElementsInReach.PlaceOn(next) is { } place)
            _finger.MoveTo(place);
    }

    void Confirm()
    {
        // The press was meant for what was there before this screen.
        if (ButtonsForKeys.IsScreenTooNew)
            return;
        if (_finger.Carried is not null)
        {
            Touchable? place = _at;
            Drop();
            if (UIManager.Instance.CurrentOpenPopup?.KeepsKeysWhereLaid == true)
                Point(place);
        }
        else if (_offered is { IsInReach: true } offered)
            offered.Press();
        else if (At is not { } element)
            PressMainButton();
        else if (element is not Slider && ElementsInReach.PlaceOn(element) is { } place)
            _finger.Press(element, place);
    }

    /// <summary>Lays down what is carried. In the place where it was taken that counts as a tap.</summary>
    void Drop()
    {
        if (_at == _finger.Carried && ElementsInReach.PlaceOn(_at) is { } place)
        {
            PutBack();
            _finger.Tap(place);
            return;
        }
        _finger.LayDown(ElementsInReach.PlaceOn(_at) ?? _from.Middle);
        // The main button is next.
        Forget();
    }

    void PressMainButton()
    {
        if (_buttons.FindMain() is not { } button)
        {
            if (!Game.Screens.Covers(Middle))
                GameManager.Instance.ActivePlayer?.thisController.Speak();
            else if (!_buttons.HasMain)
                Begin(new(0, -1));
            else
                UIManager.Instance.CurrentOpenPopup?.RefuseKey();
        }
        else if (button.Object.Get<Spends>() is not null)
            Point(ButtonsForKeys.WayOut ?? button.Object.Get<Button>());
        else
        {
            UIManager.Instance.CurrentOpenPopup?.OfferedToKeys = button.Object.Get<Button>();
            button.Press();
        }
    }

    void Read(int steps)
    {
        if (_finger.Carried is not null)
            return;
        _reach.Look();
        if (IsCampFree)
            CampKeys.Learn();
        Point(_reach.After(At, steps, isInHalves: IsCampFree));
    }

    void Steer(Vector2 way)
    {
        Touchable? before = _at;
        if (HoldsHero)
        {
            Move(way);
            if (_at == before && _scrolling == default)
                Forget();
        }
        else if (Game.Screens.Under(Middle) is not { } cover || cover.GetInParents<ISteered>()?.Steer(way, At) == true)
        {
            // The screen may have led the frame on by itself.
            if (_at == before)
                Forget();
        }
        else if (At is null && _offered is null)
            Begin(way);
        else if (At is Slider slider && way.X != 0)
            slider.Set(slider.value + way.X * (slider.most - slider.least) / SliderSteps);
        else
        {
            // A key that still led the hero as the screen came would lead to another button.
            bool isMeant = _offered is null || Clock.IsRealOver(_offeredAt + StillWalksSeconds);
            Point(_offered);
            if (isMeant)
                Move(way);
        }
    }

    /// <summary>
    /// False for the button that skips all lessons. A lesson may speak in the middle of a fight, and a player who still
    /// walks must not press it: only Tab leads there.
    /// </summary>
    static bool IsMeant(Touchable element) => element.Object.GetInParents<TutorialSkipFloatingUI>() is null;

    /// <summary>Lays the frame around the main button, or else where the screen wants it.</summary>
    void Begin(Vector2 way)
    {
        Button? main = _buttons.FindMain()?.Object.Get<Button>();
        // Any key presses such a main button, and nobody means the small button beside it.
        if (main is not null && ButtonsForKeys.IsAnyKey(main))
            return;
        _reach.Look();
        Point(
            main
                ?? UIManager.Instance.CurrentOpenPopup?.FirstForKeys
                ?? _reach.Next(new(Middle, default), way, IsMeant)
                ?? _reach.All.FirstOrDefault(IsMeant)
        );
    }

    void Move(Vector2 way)
    {
        ScrollView? list = _at?.Object.GetInParents<ScrollView>();
        if (_scrolling != default)
            list?.content.LayoutNow();
        Touchable? carried = _finger.Carried;
        _reach.Look(isCarrying: carried is not null);
        Touchable? next = carried is null ? Approach(_reach.Next(_from, way, IsMeant)) : ApproachPlace(carried, way);
        if (list is not null && carried is null && next?.Object.IsIn(list.Object) != true && _scrolls < MostScrolls)
        {
            _scrolls++;
            if (TryScroll(list, way))
            {
                _scrolling = way;
                return;
            }
        }
        _scrolling = default;
        Point(next);
    }

    /// <summary>
    /// Keys come to two draws side by side by way of their odds. Whoever wants ten would else pay for one before he has
    /// seen where the frame is. To what comes last they go by the way out, or where there is none by a second press.
    /// </summary>
    Touchable? Approach(Touchable? next)
    {
        if (
            next?.Object.Get<Spends>() is { comesLast: true }
            && next.Object.Parent != _at?.Object.Parent
            && (next != _doubted || _keys.IsRepeated)
        )
        {
            bool isNew = next != _doubted;
            _doubted = next;
            if (ButtonsForKeys.WayOut is { } wayOut)
                return wayOut;
            if (isNew && !Game.Tweens.Has(next))
                next.Swell(DoubtBy, DoubtSeconds, next.Object.LocalScale.X).InRealTime();
            return null;
        }
        return
            next?.Object.GetInParents<SummonOffer>() is { odds: var odds } offer
            && _at?.Object.IsIn(offer.Object) != true
            && ElementsInReach.PlaceOn(odds) is not null
            ? odds
            : next;
    }

    /// <summary>
    /// The next place for what is carried. Null when there is none, and for the first press towards a place that needs
    /// two.
    /// </summary>
    Touchable? ApproachPlace(Touchable carried, Vector2 way)
    {
        PopupUI? screen = UIManager.Instance.CurrentOpenPopup;
        if (_at == carried)
            return screen?.FirstPlaceForKeys(carried, way) ?? _reach.Next(_from, way, Takes);
        Touchable? next = _reach.Next(_from, way, Takes);
        if (next is null || screen?.IsDoubtfulForKeys(carried, next) != true)
            return next;
        bool isDoubted = next == _doubted;
        if (isDoubted && !_keys.IsRepeated)
            return next;
        _doubted = next;
        if (!isDoubted)
            (next as BingoSlotUI)?.tile?.Refuse();
        return null;

        bool Takes(Touchable place) =>
            place.GetType() == carried.GetType() && place != _at && place is not BingoSlotUI { IsUnusable: true };
    }

    /// <summary>False at the end of the list. New rows are there only in the next step.</summary>
    bool TryScroll(ScrollView list, Vector2 way)
    {
        Vector2 before = list.content.Shift;
        Vector2 on = -way * Vector2.Max(_from.Size, new(LeastScroll));
        list.MoveTo(before + new Vector2(list.horizontal ? on.X : 0, list.vertical ? on.Y : 0));
        Vector2 moved = list.content.Shift - before;
        _from = new(_from.Least + moved, _from.Size);
        return moved.Length() > 1;
    }
}
