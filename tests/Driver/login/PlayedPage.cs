using OutGame.Auth;

/// <summary>Signs in on the real pages of a server in memory. Only the browser is played.</summary>
public sealed class PlayedPage(HttpMessageHandler server) : ILoginPage
{
    PageReader? _browser;

    /// <summary>What the player does on the page. If it doesn't lead back, he has left it open.</summary>
    public Func<PageReader, Task> Visit
    {
        get;
        set
        {
            field = value;
            HasEnded = false;
        }
    } = static _ => Task.CompletedTask;

    /// <summary>The player is back from the last page.</summary>
    public bool HasEnded { get; private set; }

    /// <summary>Makes a login of that name, or signs in with it.</summary>
    public PlayedPage As(string name, bool isNew = false)
    {
        Visit = page => page.Press(isNew ? "make" : "enter", name, "correct horse");
        return this;
    }

    /// <summary>Plays until he is back.</summary>
    /// <param name="asked">What the game does meanwhile. It may end without a page.</param>
    public void Finish(GameDriver driver, Task? asked = null) =>
        driver.StepUntil(
            () => HasEnded || asked is { IsCompleted: true },
            20,
            () =>
            {
                driver.Step();
                // Another thread plays him, and a busy machine may hold it up while the game runs ahead.
                Thread.Sleep(1);
            },
            "The way back from the page"
        );

    /// <summary>The browser keeps time with the game: what it has asked for is there before the next step.</summary>
    public void FinishLoading() => _browser?.FinishLoading();

    public async Task<LoginOutcome> Prove(
        IdentityBeginLoginResponse where,
        string language,
        string goodbye,
        CancellationToken ct
    )
    {
        using var page = new PageReader(new LastingServer(server));
        _browser = page;
        await page.Open(
            PageReader.DoorOf(where.issuer, where.clientId) + $"&nonce={where.nonce}&ui_locales={language}"
        );
        await Visit(page);
        string? proof =
            page.Next?.Query.Contains("code=", StringComparison.Ordinal) == true
                ? await page.Redeem(where.clientId)
                : null;
        HasEnded = true;
        if (page.Next is null)
            await Task.Delay(Timeout.Infinite, ct);
        return proof is null ? new(LoginEnd.Cancelled, "") : new(LoginEnd.Proved, proof);
    }
}
