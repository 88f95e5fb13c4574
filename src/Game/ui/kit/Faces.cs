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
/// Asks the server for a screen, and shows one face at a time, so that it is never blank without a word. An answer that
/// comes late is dropped: after the next question, or once the screen has closed.
/// </summary>
public sealed class Faces : Component
{
    /// <summary>
    /// A wheel that is gone at once only flickers. But whoever presses "try again" wants to see that something happens.
    /// </summary>
    const float WheelAfterSeconds = SlowWait.UsualSeconds,
        RetrySeconds = 0.4f;

    /// <summary>How long a screen that is there when the game starts waits for the player to be signed in.</summary>
    const float SignInSeconds = 5;

    public required Box waiting,
        empty,
        broken;
    public required Text why;
    public required Button retry;

    Func<int, Task>? _ask;
    Action<bool>? _reveal;
    int _question;
    bool _isWaiting,
        _isSent;
    double _sendAt,
        _wheelAt;

    public ListFace Shown { get; private set; }

    /// <summary>Fills a list with what the server answers.</summary>
    /// <param name="call">A line of a client, such as `BackendClients.Quests.GetAsync`.</param>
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
    public void Ask<TAnswer>(Component content, Func<CancellationToken, Task<TAnswer>> call, Action<TAnswer> show)
        where TAnswer : class? => Begin(call, show, isSeen => content.Object.IsOn = isSeen);

    /// <summary>Asks the same again, such as after a purchase. The old content stays until the answer comes.</summary>
    public void AskAgain()
    {
        _question++;
        _isWaiting = true;
        _isSent = false;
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
        // Opened again, a screen may know its content already, and needs no answer to what it had asked before.
        _isWaiting &= _isSent || face == ListFace.Waiting;
        waiting.Object.IsOn = face == ListFace.Waiting;
        empty.Object.IsOn = face == ListFace.Empty;
        broken.Object.IsOn = face is ListFace.Failed or ListFace.Offline;
        if (face == ListFace.Offline && AuthUiMessages.UnopenedFile is { } unopened)
            why.Value = unopened;
        else if (broken.Object.IsOn)
            why.Show(face == ListFace.Offline ? "UI_InternetConnectionRequired" : "popup.failed");
        _reveal?.Invoke(face == ListFace.None);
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
        if (_ask is null || !_isWaiting)
            return;
        if (!_isSent && Clock.IsRealOver(AuthRuntimeContext.Instance.HasSession ? _sendAt : _sendAt + SignInSeconds))
        {
            _isSent = true;
            _ask(_question).Watch("asking for a screen");
        }
        // Remembered answers come at once, and need no wheel.
        if (_isWaiting)
            waiting.Object.IsOn = Clock.IsRealOver(_wheelAt);
    }

    /// <summary>Drops an answer that is on its way. Opened again, the screen asks anew.</summary>
    protected override void Disabled()
    {
        _question++;
        _isSent = false;
    }

    void Begin<TAnswer>(Func<CancellationToken, Task<TAnswer>> call, Action<TAnswer> show, Action<bool> reveal)
        where TAnswer : class?
    {
        _reveal = reveal;
        _ask = async question =>
        {
            ServerAnswer<TAnswer> answer = await BackendClient.Ask(call(Lifetime));
            if (question != _question)
                return;
            _isWaiting = false;
            if (answer.Granted is { } news)
            {
                Show(ListFace.None);
                show(news);
                return;
            }
            Show(answer.IsOffline ? ListFace.Offline : ListFace.Failed);
            if (answer.Refused is { } reason && Refusals.Find(reason) is { } sentence)
                why.Show(sentence);
        };
        Show(ListFace.Waiting);
        AskAgain();
    }
}
