using System.Collections;
using System.Numerics;
using Engine;
using OutGame.Backend;

/// <summary>Short messages in front of everything.</summary>
public sealed class SystemMessages : Component
{
    /// <summary>How long most messages are read, and those of a few words.</summary>
    internal const float UsualSeconds = 2.5f,
        ShortSeconds = 2;

    /// <summary>The key of the message that the server doesn't answer.</summary>
    internal const string Unreachable = "network_check";

    const float Gap = 16,
        BesideWords = 24,
        CameraSeconds = 0.4f;

    public required SystemMessageUI systemMessageUI;

    /// <summary>For messages that say why something can't be done. Both kinds can be shown at once.</summary>
    public required SystemMessageUI systemMessageUIType2;

    /// <summary>How wide messages may be between the camp's buttons in a tall window, and in a run.</summary>
    public float widthInCamp = 760,
        widthInRun = 700;

    /// <summary>The same beside the room in a wide window, where they are larger.</summary>
    public float widthBesideRoom = 700;

    float _usualWidth;

    /// <summary>The one of the two that was shown last.</summary>
    SystemMessageUI? _newer;

    /// <summary>How many messages about the room wait or are read.</summary>
    int _aboutRoom;

    /// <summary>What no message may cover.</summary>
    internal List<Box> Readable { get; } = [];

    /// <summary>Whether the room of a run is seen, and no screen in front of it.</summary>
    internal static bool IsInRun =>
        UIManager.Instance.CurrentOpenPopup is null
        && FixedCanvasManager.InstanceOrNone is { panels.IsCampShown: false };

    static bool IsRoomLeft => TransitionCanvasManager.InstanceOrNone is { IsCovered: true };

    /// <summary>Nobody reads two things at once.</summary>
    bool IsOtherRead =>
        systemMessageUIType2.IsShowing
        || WorldSpaceCanvasRoot.InstanceOrNone is { HasActiveSpeechBubble: true }
        || PopupCanvasManager.Instance
            is { banners.blessingUnlockBanner.IsActive: true }
                or { blessingInfoVisController.IsReminding: true };

    static bool IsBetweenButtons =>
        UIManager.Instance.CurrentOpenPopup is null
        && FixedCanvasManager.InstanceOrNone is { panels.IsNarrowCampShown: true };

    /// <summary>
    /// Tells the player why something can't be done. At the title, which has no messages, nobody reads it. What the
    /// server has refused, <see cref="Refusals"/> tell.
    /// </summary>
    /// <param name="message">
    /// What is read, or the key of a text. A message looks up no key that is a Korean sentence, so that is done here.
    /// </param>
    public static void Refuse(string message, float displaySeconds = UsualSeconds) =>
        PopupCanvasManager.InstanceOrNone?.messages.ShowType2(Game.Of<Texts>().Get(message), displaySeconds);

    /// <param name="message">What is read, or the key of a text.</param>
    public void Show(
        string message,
        float? displaySeconds = null,
        bool waitForClick = false,
        Action? onComplete = null
    ) => Show(systemMessageUI, message, displaySeconds, waitForClick, onComplete);

    public void ShowType2(
        string message,
        float? displaySeconds = null,
        bool waitForClick = false,
        Action? onComplete = null
    ) => Show(systemMessageUIType2, message, displaySeconds, waitForClick, onComplete);

    /// <summary>
    /// Shows a message about the open screen, or about the room if there is none. It goes when that closes, the hero
    /// leaves, or another screen opens, which may have its title there.
    /// </summary>
    public void ShowHere(string message, float displaySeconds)
    {
        ShowType2(message, displaySeconds);
        Run(Co_GoWith(UIManager.Instance.CurrentOpenPopup, systemMessageUIType2.ShowGeneration));
    }

    /// <summary>
    /// Shows a message about the run when its turn has come, and again if a screen has hidden it before half of its
    /// time was over. After that it goes with the first press. In the next room it would be old, and never comes.
    /// </summary>
    public void ShowInRoom(string message, float displaySeconds)
    {
        RoomController? room = GameManager.Instance.CurrentRoom;
        Run(Co_TellFirst());

        IEnumerator Co_TellFirst()
        {
            _aboutRoom++;
            try
            {
                yield return Co_Tell();
            }
            finally
            {
                _aboutRoom--;
            }
        }

        IEnumerator Co_Tell()
        {
            int shown = 0;
            bool IsShown() => systemMessageUIType2.IsShowingGeneration(shown);
            do
            {
                yield return Co_WaitUntilFree();
                if (GameManager.Instance.CurrentRoom != room)
                    yield break;
                ShowHere(message, displaySeconds);
                shown = systemMessageUIType2.ShowGeneration;
                yield return Wait.While(IsShown, displaySeconds / 2);
            } while (!IsShown());
            var since = new ShownSince();
            yield return Wait.While(() => IsShown() && !since.WasPressed);
            if (IsShown())
                systemMessageUIType2.HideImmediate();
        }
    }

    /// <summary>
    /// Waits until news of the run can be read: its room is seen again, nobody is fighting there, and nothing else is
    /// being read. What is said of the room comes first, since it can't wait for the next one.
    /// </summary>
    public IEnumerator Co_WaitForTurn()
    {
        do yield return Co_WaitUntilFree();
        while (_aboutRoom > 0);
    }

    /// <summary>Hides a refusal once the player tries again.</summary>
    public void ForgetRefusal()
    {
        if (systemMessageUIType2.IsShowing)
            systemMessageUIType2.HideImmediate();
    }

    protected override void Created() => _usualWidth = BoxOf(systemMessageUI).size.X;

    /// <summary>Keeps the newer message below the older one, however many lines that has.</summary>
    protected override void LateUpdate()
    {
        if (_newer is null)
            return;
        SystemMessageUI older = _newer == systemMessageUI ? systemMessageUIType2 : systemMessageUI;
        Box above = BoxOf(older),
            below = BoxOf(_newer);
        if (older.IsShowing)
            GiveWay(above, mayRise: true);
        if (!_newer.IsShowing)
            return;
        if (older.IsShowing)
            below.Shift = above.Shift - new Vector2(0, above.AreaOnCanvas.Size.Y + Gap);
        GiveWay(below, mayRise: !older.IsShowing);
        // A message of many lines may begin low in a room.
        float outside = Game.Screens.Window.Least.Y + Gap - (TopOf(below) - below.AreaOnCanvas.Size.Y);
        if (outside <= 0)
            return;
        below.Shift += new Vector2(0, outside);
        if (older.IsShowing)
            above.Shift += new Vector2(0, outside);
    }

    static Box BoxOf(SystemMessageUI toast) => toast.Object.Need<Box>();

    /// <summary>The upper edge of all messages, which lie in one box.</summary>
    static float EdgeOf(Box toast) => toast.Object.Parent!.Need<Box>().AreaOnCanvas.Most.Y;

    // Both are counted with the present shift, since the last picture may have been drawn before it.

    static float TopOf(Box toast) => EdgeOf(toast) + toast.at.Offset.Y + toast.Shift.Y;

    static float MiddleOf(Box toast) =>
        toast.Object.Parent!.Need<Box>().AreaOnCanvas.Middle.X + toast.at.Offset.X + toast.Shift.X;

    /// <summary>
    /// Moves a message out of the way of what has to stay readable, by the shortest way: beside it or above it if there
    /// is room, and else below it. The message stays there, since one that keeps moving is hard to read.
    /// </summary>
    void GiveWay(Box toast, bool mayRise)
    {
        Vector2 size = toast.AreaOnCanvas.Size;
        Area window = Game.Screens.Window;
        foreach (Box title in Readable)
        {
            Area free = title.AreaOnCanvas,
                now = new(new(MiddleOf(toast) - size.X / 2, TopOf(toast) - size.Y), size);
            if (!free.Touches(now))
                continue;
            float up = free.Most.Y + Gap - now.Least.Y,
                down = free.Least.Y - Gap - now.Most.Y,
                left = free.Least.X - Gap - now.Most.X,
                right = free.Most.X + Gap - now.Least.X;
            float along = mayRise && now.Most.Y + up <= EdgeOf(toast) ? up : down,
                aside = -left < right ? left : right;
            bool isBeside =
                Math.Abs(aside) < Math.Abs(along)
                && now.Least.X + aside >= window.Least.X + Gap
                && now.Most.X + aside <= window.Most.X - Gap;
            toast.Shift += isBeside ? new(aside, 0) : new(0, along);
        }
    }

    /// <summary>
    /// Before that a closing screen still covers the upper edge, and the camera is on its way back to the hero.
    /// </summary>
    IEnumerator Co_WaitUntilFree()
    {
        // Another screen may open while they wait.
        do
        {
            yield return Wait.While(static () => UIManager.Instance.CurrentOpenPopup is not null);
            yield return Wait.RealSeconds(CameraSeconds);
            yield return Wait.While(() =>
                IsRoomLeft || IsOtherRead || GameManager.Instance.CurrentRoom is { HasLivingEnemies: true }
            );
        } while (UIManager.Instance.CurrentOpenPopup is not null);
    }

    IEnumerator Co_GoWith(PopupUI? screen, int message)
    {
        yield return Wait.While(() =>
            systemMessageUIType2.IsShowingGeneration(message)
            && UIManager.Instance.CurrentOpenPopup == screen
            && (screen is not null || !IsRoomLeft)
        );
        if (systemMessageUIType2.IsShowingGeneration(message))
            systemMessageUIType2.HideImmediate();
    }

    void Show(SystemMessageUI toast, string message, float? displaySeconds, bool waitForClick, Action? onComplete)
    {
        Object.Place = int.MaxValue;
        toast.Object.Place = int.MaxValue;
        _newer = toast;
        // Without a time the message would be gone at once.
        toast.ShowMessage(message, displaySeconds ?? UsualSeconds, waitForClick, onComplete);
        Box box = BoxOf(toast);
        Fit(box, toast.messageText);
        box.Shift = IsInRun ? FreePlace.ShiftOf(box) : default;
        // Its place depends on how many lines it has, and not on those of the message before.
        box.LayoutNow();
    }

    /// <summary>Makes a message as wide as its words, so that it hides little.</summary>
    void Fit(Box box, Text words)
    {
        box.size.X =
            IsBetweenButtons ? widthInCamp
            : !IsInRun ? _usualWidth
            : WhenWide.IsWide(Game.Screens) ? widthBesideRoom
            : widthInRun;
        box.LayoutNow();
        Vector2 room = words.Object.Need<Box>().Size;
        box.size.X -= Math.Max(0, room.X - words.SizeIn(room).X - BesideWords);
    }
}
