/*
 * Shows the state of the server connection and lets a developer disturb it or call a function by
 * hand. The toggles write straight to the ServerLine that the connection holds. Update rewrites
 * the account, the time to the next reset and the latest calls a few times a second. Ask runs
 * apart from that, sending the typed body through ClientByHand and putting the outcome into the
 * answer text.
 */
using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// For developers: who plays and on which day, what was asked last, any function by hand, and trouble on the line.
/// </summary>
public sealed class LineScreen : Component
{
    const int AllAnswers = 1_000_000,
        SlowSeconds = 3,
        LongestAnswer = 700,
        LooksPerSecond = 4,
        CallsShown = 6;

    public required Text who,
        day,
        calls,
        answer;
    public required TextField function,
        body;
    public required Button ask;
    public required Toggle cut,
        slow,
        lossy,
        twice;

    /// <summary>
    /// The quarter second last drawn; null at first, so that the first Update draws whatever the
    /// clock says.
    /// </summary>
    int? _looks;

    static ServerLine Line => Game.Of<ServerConnection>().Line;

    protected override void Created()
    {
        function.Written = "accountStatusGet";
        body.Written = "{}";
        answer.isPlain = true;
        ask.Clicked += () => Ask().Watch("asking by hand");
        cut.Changed += isSet => Line.IsCut = isSet;
        slow.Changed += isSet => Line.DelaySeconds = isSet ? SlowSeconds : 0;
        // The line takes a number of answers to lose, so a count too large to use up by hand
        // stands for "all".
        lossy.Changed += isSet => Line.LostAnswers = isSet ? AllAnswers : 0;
        twice.Changed += isSet => Line.IsDouble = isSet;
    }

    protected override void Update()
    {
        // Cutting off the fraction makes the number change four times a second: 2.6 s gives 10,
        // and 2.75 s gives 11.
        int looks = (int)(Clock.RealTime * LooksPerSecond);
        if (looks == _looks)
            return;
        _looks = looks;
        who.Value = AuthRuntimeContext.Instance.FirebaseUid is { } uid
            ? $"{uid} · {ReleaseChannelContext.Channel}"
            : "…";
        long now = DailyResetPolicy.NowUtcMs;
        TimeSpan left = TimeSpan.FromMilliseconds(DailyResetPolicy.NextResetAt(now, 0) - now);
        day.Show("line.day", DailyResetPolicy.DayKey(), left.ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture));
        // Takes the last six, then turns them round, so the newest call is on top.
        calls.Value = string.Join(
            '\n',
            Line.Calls.TakeLast(CallsShown)
                .Reverse()
                .Select(call => $"{(call.Status == 0 ? "—" : call.Status)}  {call.Function}")
        );
    }

    /// <summary>Shows whatever comes back, also an error, as plain text and not too much of it.</summary>
    async Task Ask()
    {
        answer.Show("line.waiting");
        // The empty object only fills the parameter, as ClientByHand puts the typed text in its
        // place.
        ServerAnswer<string> said = await BackendClient.Ask(
            new ClientByHand(body.Written).PostRawAsync(function.Written.Trim(), new object(), CancellationToken.None)
        );
        answer.Value = Shown(said.Said ?? said.Problem!.Message); // An answer has either words or a problem.
    }

    static string Shown(string text) => text.Length > LongestAnswer ? text[..LongestAnswer] + "…" : text;

    /// <summary>Sends a text as it was written, right or wrong.</summary>
    sealed class ClientByHand(string body)
        : FirebaseHttpClient(new FirebaseAuthIdTokenProvider(), new OutGameAppCheckTokenProvider(), 0)
    {
        /// <summary>
        /// Drops the jsonBody made by the base class and sends the constructor's text, so even
        /// malformed JSON goes out unchanged.
        /// </summary>
        protected override Task<(long Status, string Text)> SendOnceAsync(
            string url,
            string httpMethod,
            string? jsonBody,
            string idToken,
            string? appCheckToken,
            CancellationToken ct
        ) => base.SendOnceAsync(url, httpMethod, body, idToken, appCheckToken, ct);
    }
}
