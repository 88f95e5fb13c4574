using Audio.BGM;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>
/// Lets a player in before he has an account, which is made beside the game. Only the terms come first.
/// </summary>
sealed class GuestWelcome(AuthUiController title, TitleSignIn signIn)
{
    /// <summary>Lets a new player look at the castle first.</summary>
    public async Task Greet()
    {
        // Only a new player hears music here. All others have a volume of their own, in a save that isn't read yet.
        Bgm.Raise(BgmEvent.EnterTitle);
        title.PrepareGame();
        title.indicator.Call();
        await title.Tapped(title.bookSeconds);
    }

    /// <summary>
    /// Lets a player in who can only be new. His account is made while he looks at the castle and reads the terms.
    /// </summary>
    public Task LetNewPlayerIn() =>
        Try(async () =>
        {
            BackgroundSignIn.JoinAsync().Watch("making an account");
            await Greet();
            if (title.IsAlive && await AskTerms(mayGoBack: false) is { } decision)
                Enter(decision);
        });

    /// <summary>
    /// Lets a player in who has chosen to begin as a guest. From the terms he may still go back to that choice, so his
    /// account is made only afterwards.
    /// </summary>
    public Task LetGuestIn() =>
        Try(async () =>
        {
            TermsGateDecision? decision = await AskTerms(mayGoBack: true);
            if (decision == TermsGateDecision.Declined)
                signIn.AskWho(isKnown: false);
            else if (decision is { } answer)
            {
                BackgroundSignIn.JoinAsync().Watch("making an account");
                Enter(answer);
            }
        });

    /// <summary>Null when the title was left meanwhile.</summary>
    async Task<TermsGateDecision?> AskTerms(bool mayGoBack)
    {
        title.terms.MayGoBack = mayGoBack;
        TermsGateDecision decision = await title.AskTerms("deferred_guest_entry", isDeferred: true);
        return title.IsAlive ? decision : null;
    }

    async Task Try(Func<Task> letIn)
    {
        try
        {
            await letIn();
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Warning($"[title] a new player could not be let in: {problem.GetType().Name}: {problem.Message}");
            signIn.TellFailure();
        }
    }

    void Enter(TermsGateDecision decision)
    {
        const string NotAccepted = "terms_not_accepted";
        bool isAccepted = decision == TermsGateDecision.Accepted;
        StartupRetryTelemetry.DeferredGuestEntry(
            $"{decision}",
            backgroundAuthStarted: true,
            isAccepted,
            isAccepted ? "accepted" : NotAccepted
        );
        if (isAccepted)
        {
            DeferredTermsConsent.TrySubmitIfReadyAsync().Watch("telling what was agreed to");
            title.EnterGame();
        }
        else
            title.Tell(
                "",
                TitleEntry.WhyNot(decision),
                AuthUiMessages.RetryName,
                StartupRetryTelemetry.ModeAuthRetry,
                NotAccepted,
                LetNewPlayerIn
            );
    }
}
