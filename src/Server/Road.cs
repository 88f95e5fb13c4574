using System.Collections.Frozen;
using System.Globalization;
using System.Text;
using Microsoft.AspNetCore.Http;

namespace Server;

/// <summary>
/// The way of each request through the server: finds the function that is called, checks who calls it, and wraps the
/// answer.
/// </summary>
/// <param name="address">The address at which browsers reach this server.</param>
sealed class Road(
    ServerSettings settings,
    IAccountStore store,
    Proofs proofs,
    WireJson json,
    Content content,
    Func<Uri> address
)
{
    public const int LongestRequest = 256 * 1024;

    /// <summary>
    /// How many characters of stored answers an account may have, which is enough for more than a week of playing
    /// without a break. The limit is applied each time that all accounts together have stored
    /// <see cref="KeptUntilLook"/> more, so an account that fills the disk is soon cut back.
    /// </summary>
    const int KeptOfAccount = 4_000_000,
        KeptUntilLook = 1_000_000;

    /// <summary>The longest list that a request may contain. Nobody owns more things of one kind.</summary>
    const int LongestList = 2000;

    /// <summary>
    /// Version 1 of the rule for when a day begins. The second number is the moment from which days begin at midnight
    /// UTC; 0 means never, so they keep beginning at midnight in Korea.
    /// </summary>
    const string Days = "1:0";

    readonly FrozenDictionary<string, Lazy<Function>> _functions = Function.In(settings.Functions);
    readonly HousePages _pages = new(content, settings.Clock);
    readonly WireJson _requests = new() { LongestList = LongestList };
    readonly Turns _turns = new(TimeProvider.System);

    long _kept;

    public AccountEnds Ends => field ??= new(store, this, json);

    public StartupGate Gate { get; } = new(store, json, content);

    Identity Identity => field ??= new(this, store, proofs, new(settings, store, proofs, address), json);

    public async Task Answer(HttpContext context)
    {
        if (await _pages.TryAnswer(context))
            return;
        (int status, string text) = await Ask(context.Request);
        context.Response.StatusCode = status;
        context.Response.ContentType = "application/json; charset=utf-8";
        context.Response.Headers["X-Game-Daily-Reset"] = Days;
        context.Response.Headers["X-Game-Time-Utc-Ms"] = settings
            .Clock.GetUtcNow()
            .ToUnixTimeMilliseconds()
            .ToString(CultureInfo.InvariantCulture);
        byte[] bytes = Encoding.UTF8.GetBytes(text);
        context.Response.ContentLength = bytes.Length;
        // If the game has closed the connection, it will send the same request again with the same key.
        await context.Response.Body.WriteAsync(bytes, context.RequestAborted);
    }

    public Task<T> Change<T>(string uid, Func<Account, T> work, params IReadOnlyList<string> expected) =>
        store.Change(uid, entries => work(Open(uid, entries)), expected);

    /// <summary>
    /// Changes an account together with entries that are stored outside any account, such as a login.
    /// </summary>
    public Task<T> Change<T>(string uid, string beside, Func<Account, IEntries, T> work) =>
        store.Change(uid, beside, (own, other) => work(Open(uid, own), other));

    Account Open(string uid, IEntries entries) => new(uid, settings, entries, json, content);

    async Task<(int Status, string Text)> Ask(HttpRequest request)
    {
        try
        {
            return (
                200,
                request.Path == StartupGate.Path
                    ? await Gate.Read()
                    : $$"""{"ok":true,"data":{{await Call(request)}}}"""
            );
        }
        catch (RefusedException refused)
        {
            return (refused.Status, Refusal(refused.Code, refused.Message));
        }
        catch (BadHttpRequestException problem)
        {
            return (problem.StatusCode, Refusal("INVALID_ARGUMENT", "The request can't be read."));
        }
        // The game will try again by itself. This isn't logged, or an account that floods the server would fill the log
        // too.
        catch (LineTooLongException)
        {
            return (503, "");
        }
        catch (Exception problem) when (problem is StoreUnavailableException or ProviderUnavailableException)
        {
            settings.Warn($"[server] {request.Path} has to wait", problem);
            // An empty answer tells the game that the server can't be reached, and it will try again. A refusal would
            // be taken as final.
            return (503, "");
        }
        catch (Exception problem) when (!request.HttpContext.RequestAborted.IsCancellationRequested)
        {
            settings.Warn($"[server] {request.Path} failed", problem);
            // The caller learns nothing about the cause.
            return (500, Refusal("INTERNAL", "The server has made a mistake."));
        }
    }

    async Task<string> Call(HttpRequest request)
    {
        string name = request.Path.Value is ['/', .. var asked] ? asked : "";
        // Requests to sign in come without a token.
        if (Identity.Answers(name))
            return json.Write(await Identity.Answer(name, await ReadText(request)));
        string uid = proofs.Check(request.Headers.Authorization);
        return await _turns.Take(uid, line => Call(name, uid, request, line));
    }

    async Task<string> Call(string name, string uid, HttpRequest request, Turns.Line line)
    {
        if (AccountEnds.Answers(name))
            return json.Write(await Ends.Answer(name, uid, await ReadText(request)));
        Function function = _functions.GetValueOrDefault(name)?.Value
            ?? throw new RefusedException("NOT_FOUND", "There is no such function.");
        bool isPlainQuestion = HttpMethods.IsGet(request.Method) && !function.NeedsRequest;
        if (!isPlainQuestion && !HttpMethods.IsPost(request.Method))
            throw new RefusedException("METHOD_NOT_ALLOWED", "Send it by POST.");
        string text = await ReadText(request);
        object? what = line.Count(() => function.ReadRequest(text, _requests));
        if (function.OtherOf(what) is not { } other)
            return await Change(uid, account => Work(account, null), function.Expects(what));
        if (other == IAccountStore.ServerItself || other == uid)
            throw new RefusedException("INVALID_ARGUMENT", "That is no other account.");
        return await store.Change(
            uid,
            other,
            (own, others) =>
                Open(other, others) is { IsKnown: true } known
                    ? Work(Open(uid, own), known)
                    : throw new RefusedException("NOT_FOUND", "There is no such account."),
            function.Expects(what)
        );

        string Work(Account account, Account? second)
        {
            account.AskingSave = SaveCopyMark.Parse(request.Headers["X-Game-Save"]);
            string answer = line.Count(() => function.Answer(account, second, what, json));
            LimitKept(account);
            return answer;
        }
    }

    void LimitKept(Account account)
    {
        if (Interlocked.Add(ref _kept, account.KeptLength) < KeptUntilLook)
            return;
        Interlocked.Exchange(ref _kept, 0);
        account.Entries.KeepNewest(KeptOfAccount);
    }

    static async Task<string> ReadText(HttpRequest request)
    {
        if (request.ContentLength > LongestRequest)
            throw TooLong();
        using var text = new MemoryStream();
        byte[] part = new byte[4096];
        // The header with the length may be missing or wrong.
        while (await request.Body.ReadAsync(part, request.HttpContext.RequestAborted) is > 0 and var length)
        {
            text.Write(part, 0, length);
            if (text.Length > LongestRequest)
                throw TooLong();
        }
        return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
    }

    string Refusal(string code, string message) =>
        json.Write(
            new BackendEnvelope<object>
            {
                error = new() { code = code, message = message },
            }
        );

    static RefusedException TooLong() => new("PAYLOAD_TOO_LARGE", $"A request may have {LongestRequest} bytes.");
}
