using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>What a screen shows in the place of its list.</summary>
public enum ListFace
{
    /// <summary>The list itself.</summary>
    None,
    Waiting,
    Empty,
    Failed,
    Offline,
}

/// <summary>
/// Asks the server for the content of a screen. Until that is there it shows why: the screen waits, there is nothing,
/// or something went wrong. An answer that comes after the next question, or after the screen has closed, is dropped.
/// </summary>
public sealed class Faces : Component
{
    /// <summary>
    /// The wheel comes late, since it would only flicker if the answer is quick. But a player who presses "try again"
    /// sees it at once, and for a moment at least, so that he knows that something happens.
    /// </summary>
    const float WheelAfterSeconds = SlowWait.UsualSeconds,
        RetrySeconds = 0.4f;

    /// <summary>
    /// How long a question waits for a player who isn't signed in yet, as when the game has just started.
    /// </summary>
    const float SignInSeconds = 5;

    public required Box waiting,
        empty,
        broken;
    public required Text why;
    public required Button retry;

    /// <summary>The key of what the player reads when the server gives no reason.</summary>
    public string failed = "popup.failed";

    Func<int, Task>? _ask;

    /// <summary>Shows or hides the content.</summary>
    Action<bool>? _reveal;

    /// <summary>Grows with each question, and when the screen closes: answers to older questions are dropped.</summary>
    int _question;
    Asking _asking;

    /// <summary>In real time: when the question is sent, and from when on the wheel is seen.</summary>
    double _sendAt,
        _wheelAt;

    /// <summary>For a screen that tells in other places, too, what <see cref="Shown"/> is.</summary>
    public event Action? Turned;

    public ListFace Shown { get; private set; }

    /// <summary>Fills a list with what the server answers.</summary>
    /// <param name="call">A line of a client, such as `BackendClients.Quest.GetDailyStatusAsync`.</param>
    public void Ask<TAnswer, TRow, T>(
        Rows list,
        Func<CancellationToken, Task<TAnswer>> call,
        Func<TAnswer, IReadOnlyList<T>?> records,
        Action<TRow, T> fill
    )
        where TRow : class
        where TAnswer : class? =>
        Begin(
            call,
            answer => Fill(list, records(answer), fill),
            isSeen =>
            {
                if (!isSeen)
                    list.Show([], fill);
            }
        );

    /// <summary>Fills something else than a list with what the server answers.</summary>
    /// <param name="content">Seen only once there is an answer.</param>
    /// <param name="show">
    /// Writes the answer into the screen. When that has nothing to tell, it calls <see cref="Show"/> with
    /// <see cref="ListFace.Empty"/>.
    /// </param>
    /// <param name="isKnown">The screen shows an earlier answer, which stays until there is a new one.</param>
    public void Ask<TAnswer>(
        Component content,
        Func<CancellationToken, Task<TAnswer>> call,
        Action<TAnswer> show,
        bool isKnown = false
    )
        where TAnswer : class? => Begin(call, show, isSeen => content.Object.IsOn = isSeen, isKnown);

    /// <summary>Asks the same again, such as after a purchase. The old content stays until the answer comes.</summary>
    public void AskAgain()
    {
        _question++;
        _asking = Asking.Planned;
        _sendAt = Clock.RealTime;
        _wheelAt = _sendAt + WheelAfterSeconds;
        if (Shown == ListFace.None)
            return;
        Show(ListFace.Waiting);
        waiting.Object.IsOn = false;
    }

    /// <summary>Fills a list whose records come in another way, or change with a tab or a search.</summary>
    public void Fill<TRow, T>(Rows list, IReadOnlyList<T>? records, Action<TRow, T> fill)
        where TRow : class
    {
        list.Show(records ?? [], fill);
        Show(list.Count == 0 ? ListFace.Empty : ListFace.None);
    }

    public void Show(ListFace face)
    {
        Shown = face;
        // A screen that is opened again may know its content already, and needn't ask for it.
        if (_asking == Asking.Planned && face != ListFace.Waiting)
            _asking = Asking.Nothing;
        waiting.Object.IsOn = face == ListFace.Waiting;
        empty.Object.IsOn = face == ListFace.Empty;
        broken.Object.IsOn = face is ListFace.Failed or ListFace.Offline;
        if (face == ListFace.Offline && AuthUiMessages.UnopenedFile is { } unopened)
            why.Value = unopened;
        else if (broken.Object.IsOn)
            why.Show(face == ListFace.Offline ? "UI_InternetConnectionRequired" : failed);
        _reveal?.Invoke(face == ListFace.None);
        Turned?.Invoke();
    }

    protected override void Created() =>
        retry.Authored += () =>
        {
            AskAgain();
            _sendAt = Clock.RealTime + RetrySeconds;
            _wheelAt = Clock.RealTime;
        };

    protected override void Update()
    {
        if (_ask is null || _asking == Asking.Nothing)
            return;
        if (
            _asking == Asking.Planned
            && Clock.IsRealOver(AuthRuntimeContext.Instance.HasSession ? _sendAt : _sendAt + SignInSeconds)
        )
        {
            _asking = Asking.Sent;
            _ask(_question).Watch("asking for a screen");
        }
        // An answer that was remembered from before comes at once, and needs no wheel.
        if (_asking != Asking.Nothing)
            waiting.Object.IsOn = Clock.IsRealOver(_wheelAt);
    }

    /// <summary>Drops an answer that is on its way. Opened again, the screen asks anew.</summary>
    protected override void Disabled()
    {
        _question++;
        if (_asking == Asking.Sent)
            _asking = Asking.Planned;
    }

    void Begin<TAnswer>(
        Func<CancellationToken, Task<TAnswer>> call,
        Action<TAnswer> show,
        Action<bool> reveal,
        bool isKnown = false
    )
        where TAnswer : class?
    {
        _reveal = reveal;
        _ask = async question =>
        {
            ServerAnswer<TAnswer> answer = await BackendClient.Ask(call(Lifetime));
            if (question != _question)
                return;
            _asking = Asking.Nothing;
            if (answer.Granted is { } news)
            {
                Show(ListFace.None);
                show(news);
                return;
            }
            Show(answer.IsOffline ? ListFace.Offline : ListFace.Failed);
            if (Refusals.Find(answer.Refused) is { } sentence)
                why.Show(sentence);
        };
        Show(isKnown ? ListFace.None : ListFace.Waiting);
        AskAgain();
    }

    /// <summary>How far the newest question is.</summary>
    enum Asking
    {
        Nothing,
        Planned,
        Sent,
    }
}
