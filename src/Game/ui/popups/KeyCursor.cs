using System.Numerics;
using Engine;

/// <summary>
/// A finger made of keys. Arrows or a game pad lead a frame through whatever lies in front of the game, and confirming
/// presses what is in it. Until somebody leads it, whoever plays with keys sees it around the main button. Where
/// nothing covers the game the arrows are the hero's; there Tab goes from button to button.
/// </summary>
public sealed class KeyCursor : Singleton<KeyCursor>
{
    const float StillWalksSeconds = 0.5f,
        FirstPauseSeconds = 0.4f,
        PauseSeconds = 0.12f,
        Margin = 14,
        LeastScroll = 120,
        LiftWay = 40,
        PointerRests = 40;
    const int SliderSteps = 10,
        Finger = -1,
        MostScrolls = 12;

    public required Box frame;

    readonly ElementsInReach _reach = new();
    readonly List<MainButton> _mainButtons = [];
    readonly List<Touchable> _left = [];
    (InputAction Action, Vector2 Way)[] _ways = [];
    InputAction? _confirm,
        _next,
        _previous,
        _held;
    Touchable? _at,
        _carried;
    Button? _offered;
    Area _from;
    Vector2 _scrolling,
        _pointerAt;
    double _nextMove,
        _offeredAt;
    int _scrolls;
    bool _isPressing;

    static Vector2 Middle => new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;

    /// <summary>What keys have led the frame to, if it is seen.</summary>
    public Touchable? At => frame.Object.IsOn && _offered is null ? _at : null;

    /// <summary>What confirming presses before any key has led the frame anywhere. It is seen around that.</summary>
    public Button? Offered => _offered;

    static bool IsTooNew =>
        UIManager.Instance.CurrentOpenPopup is { } newest
        && !Game.Current.Clock.IsRealOver(newest.CameAt + Spends.UnseenSeconds);

    /// <summary>
    /// Lays the frame around the one thing that is to be done there. Whoever uses no keys needs none.
    /// </summary>
    public void Offer(Touchable element)
    {
        if (Game.Own<LastHand>().Now == Hand.Keys)
            Point(element);
    }

    /// <summary>Takes it into the hand and holds it over another place, from where the keys move it on.</summary>
    /// <returns>False as long as one of the two can't be reached.</returns>
    public bool Carry(Touchable element, Touchable onto)
    {
        if (
            _carried is not null
            || ElementsInReach.PlaceOn(element) is not { } place
            || ElementsInReach.PlaceOn(onto) is null
        )
            return false;
        Forget();
        Game.Screens.Down(Finger, place);
        Lift(element, place);
        if (_carried is null)
            Game.Screens.Lose(Finger);
        else
            Point(onto);
        return _carried is not null;
    }

    /// <summary>False when nothing was carried.</summary>
    public bool PutBack()
    {
        if (_carried is not { } carried)
            return false;
        _carried = null;
        Game.Screens.Lose(Finger);
        Point(carried);
        return true;
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive || Game.Find<Input>() is not { } input)
            return;
        _confirm = input.Add(this, "confirm", Key.Enter, Key.PadEnter, Key.Space, Key.ControllerSouth);
        _next = input.Add(this, "next", Key.Tab, Key.ControllerRightShoulder);
        _previous = input.Add(this, "previous", Key.ControllerLeftShoulder);
        _ways =
        [
            (input.Add(this, "cursor up", Key.Up, Key.W, Key.ControllerUp, Key.StickUp), new(0, 1)),
            (input.Add(this, "cursor down", Key.Down, Key.S, Key.ControllerDown, Key.StickDown), new(0, -1)),
            (input.Add(this, "cursor left", Key.Left, Key.A, Key.ControllerLeft, Key.StickLeft), new(-1, 0)),
            (input.Add(this, "cursor right", Key.Right, Key.D, Key.ControllerRight, Key.StickRight), new(1, 0)),
        ];
    }

    protected override void Enabled()
    {
        if (Game.Find<Input>() is not { } input)
            return;
        input.PointerDown += Leave;
        input.PointerMoved += LeaveWhenMeant;
    }

    protected override void Disabled()
    {
        if (Game.Find<Input>() is not { } input)
            return;
        input.PointerDown -= Leave;
        input.PointerMoved -= LeaveWhenMeant;
    }

    protected override void SceneLeft() => Forget();

    protected override void Update()
    {
        if (_isPressing && _confirm is not { IsHeld: true })
            Release();
        if (_confirm is { WasPressed: true })
            Confirm();
        if (_next is { WasPressed: true })
            Read(
                Game.Find<Input>() is { } keys && (keys.IsDown(Key.LeftShift) || keys.IsDown(Key.RightShift)) ? -1 : 1
            );
        if (_previous is { WasPressed: true })
            Read(-1);
        if (_scrolling != default)
            Move(_scrolling);
        foreach ((InputAction action, Vector2 way) in _ways)
        {
            // Who walks on while a screen comes doesn't mean its buttons.
            if (
                !action.WasPressed
                && !(action == _held && action.IsHeld && At is not null && Clock.IsRealOver(_nextMove))
            )
                continue;
            (_held, _nextMove) = (action, Clock.RealTime + (action.WasPressed ? FirstPauseSeconds : PauseSeconds));
            (_scrolling, _scrolls) = (default, 0);
            Steer(way);
            return;
        }
    }

    protected override void LateUpdate()
    {
        if (_carried is not null && Game.Screens.PointerOn(_carried) is null)
            _carried = null;
        if (_scrolling != default)
            return;
        // The screen in front of it has gone.
        while (_at is { IsActive: false } && _left.Count > 0)
        {
            _at = _left[^1];
            _left.RemoveAt(_left.Count - 1);
        }
        if (_at is { IsAlive: false })
            Forget();
        bool isLed = ElementsInReach.PlaceOn(_at) is not null;
        Button? offered = isLed || _carried is not null ? null : FindOffered();
        if (offered != _offered)
            (_offered, _offeredAt) = (offered, Clock.RealTime);
        if (frame.Object.IsOn = isLed || _offered is not null)
            Lay(_offered ?? _at!); // One of the two.
    }

    /// <summary>Null where keys mean the game, and where a press anywhere goes on.</summary>
    Button? FindOffered()
    {
        if (Game.Own<LastHand>().Now != Hand.Keys || !Game.Screens.Covers(Middle) || IsTooNew)
            return null;
        if (FindMainButton()?.Object.Get<Button>() is not { keysPass: false } main || ElementsInReach.FillsWindow(main))
            return null;
        // Whoever only goes on leaves again. Who wants it steers there.
        return main.Object.Get<Spends>() is null ? main
            : UIManager.Instance.CurrentOpenPopup?.closeButton is { IsInReach: true } close ? close
            : null;
    }

    void Lay(Touchable element)
    {
        _from = ElementsInReach.AreaOf(element);
        Area area = ElementsInReach.SeenAreaOf(element);
        // All of its sides are seen, also around what reaches out of the window.
        Area seen = new Area(area.Least - new Vector2(Margin), area.Size + new Vector2(2 * Margin)).Cut(
            Game.Screens.Window
        );
        (frame.size, frame.Shift) = (seen.Size, seen.Middle - Middle);
    }

    /// <summary>Whoever takes the mouse to confirm has left what he carries where he sees it.</summary>
    void Leave(int pointer, Vector2 place)
    {
        if (_carried is not null && _carried != _at)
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
        if (_carried is not null || _isPressing)
            Game.Screens.Lose(Finger);
        (_at, _carried, _offered, _isPressing, _scrolling, frame.Object.IsOn) = (
            null,
            null,
            null,
            false,
            default,
            false
        );
        _left.Clear();
    }

    void Point(Touchable? next)
    {
        if (next is null)
            return;
        // Back to it as soon as what has come in front of it is gone.
        if (_at is { IsActive: true } && At is null)
            _left.Add(_at);
        (_at, _offered) = (next, null);
        _pointerAt = Game.Find<Input>()?.MousePlace ?? default;
        for (
            ScrollView? list = next.Object.GetInParents<ScrollView>();
            list is not null;
            list = list.Object.Parent?.GetInParents<ScrollView>()
        )
            if (next.Object.Get<Box>() is { } box)
                list.Show(box);
        frame.Object.IsOn = true;
        Lay(next);
        if (_carried is not null && ElementsInReach.PlaceOn(next) is { } place)
            Game.Screens.Move(Finger, place);
    }

    void Confirm()
    {
        // Meant for what was there before it.
        if (IsTooNew)
            return;
        if (_carried is not null)
            Drop();
        else if (_offered is { IsInReach: true } offered)
            offered.Press();
        else if (At is null)
            PressMainButton();
        else if (_at is not Slider && ElementsInReach.PlaceOn(_at) is { } place)
        {
            _isPressing = true;
            Game.Screens.Down(Finger, place);
            if (_at!.TakesDrag(Vector2.UnitX))
                Lift(_at, place); // It has a place.
        }
    }

    void Release()
    {
        _isPressing = false;
        if (ElementsInReach.PlaceOn(_at) is { } place)
            Game.Screens.Up(Finger, place);
        else
            Game.Screens.Lose(Finger);
    }

    void Lift(Touchable element, Vector2 place)
    {
        Game.Screens.Move(Finger, place + new Vector2(LiftWay, 0));
        Game.Screens.Move(Finger, place);
        if (Game.Screens.PointerOn(element) is null)
            return;
        (_carried, _isPressing) = (element, false);
    }

    /// <summary>What is laid down where it was taken was only tapped.</summary>
    void Drop()
    {
        if (_at == _carried && ElementsInReach.PlaceOn(_at) is { } place)
        {
            PutBack();
            Game.Screens.Down(Finger, place);
            Game.Screens.Up(Finger, place);
            return;
        }
        _carried = null;
        Game.Screens.Up(Finger, ElementsInReach.PlaceOn(_at) ?? _from.Middle);
        // The main button is next.
        Forget();
    }

    void PressMainButton()
    {
        if (FindMainButton() is not { } button)
        {
            if (!Game.Screens.Covers(Middle))
                GameManager.Instance.ActivePlayer?.thisController.Speak();
            else if (_mainButtons.Count == 0)
                Begin(new(0, -1));
        }
        else if (button.Object.Get<Spends>() is not null)
            Point(
                UIManager.Instance.CurrentOpenPopup?.closeButton is { IsInReach: true } close
                    ? close
                    : button.Object.Get<Button>()
            );
        else
            button.Press();
    }

    MainButton? FindMainButton()
    {
        _mainButtons.Clear();
        Game.Tree.Root.GetAllInChildren(_mainButtons);
        return _mainButtons.Find(static button => button.IsInReach);
    }

    void Read(int steps)
    {
        if (_carried is not null)
            return;
        _reach.Look();
        Point(_reach.After(At, steps));
    }

    void Steer(Vector2 way)
    {
        if (Game.Screens.Under(Middle) is not { } cover || cover.GetInParents<ISteered>()?.Steer(way, At) == true)
            Forget();
        else if (At is null && _offered is null)
            Begin(way);
        else if (At is Slider slider && way.X != 0)
            slider.Set(slider.value + way.X * (slider.most - slider.least) / SliderSteps);
        else
        {
            // Whoever still walked as the screen came would find himself at another button.
            bool isMeant = _offered is null || Clock.IsRealOver(_offeredAt + StillWalksSeconds);
            Point(_offered);
            if (isMeant)
                Move(way);
        }
    }

    /// <summary>
    /// A lesson may speak in the middle of a fight. Whoever still walks then must not skip all of them with his next
    /// key: only Tab leads there.
    /// </summary>
    static bool IsMeant(Touchable element) => element.Object.GetInParents<TutorialSkipFloatingUI>() is null;

    /// <summary>At the main button, or else where the screen wants it.</summary>
    void Begin(Vector2 way)
    {
        Button? main = FindMainButton()?.Object.Get<Button>();
        // Any key goes on there, and nobody means the small button beside it.
        if (main is not null && (main.keysPass || ElementsInReach.FillsWindow(main)))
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
        _reach.Look();
        Touchable? next = _reach.Next(
            _from,
            way,
            _carried is null
                ? IsMeant
                : element =>
                    element.GetType() == _carried.GetType()
                    && element != _at
                    && element is not BingoSlotUI { IsUnusable: true }
        );
        if (_carried is not null && _at == _carried)
            next = UIManager.Instance.CurrentOpenPopup?.FirstPlaceForKeys(_carried, way) ?? next;
        bool goesOn =
            list is not null
            && _carried is null
            && next?.Object.IsIn(list.Object) != true
            && _scrolls++ < MostScrolls
            && Scroll(list, way);
        _scrolling = goesOn ? way : default;
        if (!goesOn)
            Point(next);
    }

    /// <summary>False at its end. Its new rows are there in the next step.</summary>
    bool Scroll(ScrollView list, Vector2 way)
    {
        Vector2 before = list.content.Shift;
        Vector2 on = -way * Vector2.Max(_from.Size, new(LeastScroll));
        list.MoveTo(before + new Vector2(list.horizontal ? on.X : 0, list.vertical ? on.Y : 0));
        Vector2 moved = list.content.Shift - before;
        _from = new(_from.Least + moved, _from.Size);
        return moved.Length() > 1;
    }
}
