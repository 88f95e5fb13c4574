using OutGame.Auth;

/// <summary>Signs in on the real pages of a server in memory. Only the browser is played.</summary>
public sealed class PlayedPage(HttpMessageHandler server) : ILoginPage
{
    /// <summary>All that the player does on the open page; null when the game has heard of it.</summary>
    Task? _visit;

    /// <summary>The player is back from the last page, or has left it open.</summary>
    bool _hasEnded;

    /// <summary>What the player does on the page. If it doesn't lead back, he has left it open.</summary>
    public Func<PageReader, Task> Visit
    {
        get;
        set
        {
            field = value;
            _hasEnded = false;
        }
    } = static _ => Task.CompletedTask;

    /// <summary>Makes a login of that name, or signs in with it.</summary>
    public PlayedPage As(string name, bool isNew = false)
    {
        Visit = page => page.Press(isNew ? "make" : "enter", name, "correct horse");
        return this;
    }

    /// <summary>Plays until he is back.</summary>
    /// <param name="asked">What the game does meanwhile. It may end without a page.</param>
    public void Finish(GameDriver driver, Task? asked = null) =>
        driver.StepUntil(() => _hasEnded || asked is { IsCompleted: true }, 20, what: "The way back from the page");

    /// <summary>
    /// The browser keeps time with the game: the player does in one step all that he does on the page, and the game
    /// hears of it in the next.
    /// </summary>
    public void FinishVisit()
    {
        if (_visit is not { } visit)
            return;
        visit.Wait();
        _visit = null;
        _hasEnded = true;
    }

    public Task<LoginOutcome> Prove(
        IdentityBeginLoginResponse where,
        string language,
        string goodbye,
        CancellationToken ct
    )
    {
        var told = new TaskCompletionSource<LoginOutcome>();
        _visit = Play(where, language, told, ct);
        return told.Task;
    }

    /// <param name="told">Gets the outcome as the last thing, so that the game has it once this has ended.</param>
    async Task Play(
        IdentityBeginLoginResponse where,
        string language,
        TaskCompletionSource<LoginOutcome> told,
        CancellationToken ct
    )
    {
        try
        {
            using var page = new PageReader(new LastingServer(server));
            await page.Open(
                PageReader.DoorOf(where.issuer, where.clientId) + $"&nonce={where.nonce}&ui_locales={language}"
            );
            await Visit(page);
            if (page.Next is null)
                ct.Register(() => told.TrySetCanceled(ct));
            else if (page.Next.Query.Contains("code=", StringComparison.Ordinal))
                told.SetResult(new(LoginEnd.Proved, await page.Redeem(where.clientId)));
            else
                told.SetResult(new(LoginEnd.Cancelled, ""));
        }
        catch (HttpRequestException)
        {
            told.SetResult(new(LoginEnd.Failed, "unreachable"));
        }
        catch (Exception problem)
        {
            told.SetException(problem);
        }
    }
}
