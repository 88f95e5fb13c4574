using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// Leads a player from the sign-in to his camp, step by step. A failure ends with a page of the guest book, whose
/// button goes on from that step.
/// </summary>
sealed class TitleEntry(AuthUiController title)
{
    const int ProbeTries = 2;
    const float ProbeSeconds = 10,
        ProbeRestSeconds = 1.5f,
        AskAgainSeconds = 60;

    Routine? _hold;

    static AuthRuntimeContext Account => AuthRuntimeContext.Instance;

    public async Task Go(TitleStep from)
    {
        for (TitleStep step = from; step <= TitleStep.Game; step++)
        {
            bool isDone;
            try
            {
                isDone = await Take(step);
            }
            catch (Exception problem) when (problem is not OperationCanceledException)
            {
                Log.Warning($"[title] {step} has failed: {problem.GetType().Name}: {problem.Message}");
                if (title.IsAlive)
                    title.TellConnection($"{step}".ToLowerInvariant(), () => Go(step));
                return;
            }
            if (!isDone || !title.IsAlive)
                return;
        }
    }

    /// <summary>
    /// Finds out beside the game whether the player still has to take a step. His game isn't interrupted for that, and
    /// his next start begins with the title.
    /// </summary>
    public static async Task LookAhead()
    {
        foreach (TitleStep step in Enum.GetValues<TitleStep>())
            if (await IsOpen(step))
                StartScene.AskFirst();
    }

    public static string WhyNot(TermsGateDecision decision) =>
        decision == TermsGateDecision.Declined
            ? AuthUiMessages.TermsAgreementRequired
            : AuthUiMessages.TermsHandlerUnavailable;

#pragma warning disable CS8524 // Every step has a name, and the compiler asks here for a new one.
    /// <summary>False when the player has to do something first, and was told so.</summary>
    Task<bool> Take(TitleStep step) =>
        step switch
        {
            TitleStep.Account => Task.FromResult(CheckAccount()),
            TitleStep.Age => CheckAge(),
            TitleStep.Line => CheckLine(),
            TitleStep.Terms => AskTerms(),
            TitleStep.Services => BeginServices(),
            TitleStep.Preload => Task.FromResult(Preload()),
            TitleStep.Game => EnterGame(),
        };

    /// <summary>True for a step that waits for an answer of a player who stands in his camp.</summary>
    static Task<bool> IsOpen(TitleStep step) =>
        step switch
        {
            TitleStep.Terms => AreTermsNew(),
            // Each sign-in looks at the account, and the question of age is switched off.
            TitleStep.Account or TitleStep.Age => Task.FromResult(false),
            // These ask nothing.
            TitleStep.Line or TitleStep.Services or TitleStep.Preload or TitleStep.Game => Task.FromResult(false),
        };
#pragma warning restore CS8524

    static async Task<bool> AreTermsNew()
    {
        var terms = new TermsInForce();
        // A consent that the server hasn't heard of yet counts, too.
        await DeferredTermsConsent.TrySubmitIfReadyAsync();
        await terms.Read();
        return terms.AreKnown && await terms.AreAcceptedAtServer() == false;
    }

    async Task<bool> CheckAge()
    {
        if (await AgeGateController.EnsurePassedAsync(title.question))
            return true;
        title.Tell(
            Get("UI_AgeRestricted_Title"),
            Get("UI_AgeRestricted_Info"),
            "",
            StartupRetryTelemetry.ModeNone,
            "too_young",
            null
        );
        return false;
    }

    async Task<bool> CheckLine()
    {
        title.indicator.Reach(0.52f);
        if (await TryServer())
            return true;
        if (!title.TellOffline("title_pre_terms_online_required"))
            title.TellConnection("title_pre_terms_online_required", () => Go(TitleStep.Line));
        return false;
    }

    async Task<bool> AskTerms()
    {
        title.indicator.Reach(0.66f);
        // The player is signed in by now, so there is no earlier question to go back to.
        title.terms.MayGoBack = false;
        TermsGateDecision decision = await title.AskTerms("post_auth", isDeferred: false);
        if (decision == TermsGateDecision.Accepted)
        {
            title.indicator.Reach(0.72f);
            return true;
        }
        if (title.IsAlive)
            title.Tell(
                "",
                WhyNot(decision),
                AuthUiMessages.RetryName,
                StartupRetryTelemetry.ModeAuthRetry,
                "terms_not_accepted",
                () => Go(TitleStep.Terms)
            );
        return false;
    }

    async Task<bool> BeginServices()
    {
        if (await GameInitializationManager.Instance.RunPostAuthInitializationAsync())
            return true;
        title.Tell(
            Get("title.closed"),
            Get("title.services"),
            AuthUiMessages.RetryName,
            StartupRetryTelemetry.ModePreloadRetry,
            "post_auth_initialization",
            () => Go(TitleStep.Services)
        );
        return false;
    }

    bool Preload()
    {
        title.indicator.Start("UI_Loading_LoadData_Info");
        title.PrepareGame();
        // The warm-up outlives the title, and nobody waits for it.
        GameInitializationManager.Instance.KickPostAuthWarmup("title");
        title.indicator.Reach(0.96f);
        return true;
    }

    async Task<bool> EnterGame()
    {
        if (await TryServer())
        {
            title.EnterGame();
            return true;
        }
        if (
            !NetConnectivity.IsDefinitelyOffline
            || !TransitionCanvasManager.Instance.TryShowNetworkDisconnect("title_online_required", AskAgainAndEnter)
        )
            title.TellConnection("server_unreachable", () => Go(TitleStep.Game));
        return false;
    }

    /// <summary>The page stays until the server answers.</summary>
    async Task AskAgainAndEnter()
    {
        if (!await TryServer())
            return;
        TransitionCanvasManager.Instance.HideNetworkDisconnect();
        title.EnterGame();
    }

    /// <summary>
    /// Asks the server for the player's save, unless it was just fetched, and notes which lessons he has learnt. False
    /// after two tries without an answer.
    /// </summary>
    async Task<bool> TryServer()
    {
        if (Game.Of<ICloudSave>().BuildLastPullResult() is { fetchSucceeded: true })
            return true;
        title.indicator.Start("UI_Loading_CheckConnection_Info");
        for (int tries = 1; ; tries++)
        {
            using var limit = new CancellationTokenSource(TimeSpan.FromSeconds(ProbeSeconds), title.Clock);
            using var ends = CancellationTokenSource.CreateLinkedTokenSource(limit.Token, title.Lifetime);
            ServerAnswer<SaveSnapshotResponse> known = await BackendClient.Ask(
                BackendClients.Save.GetSnapshotAsync(ends.Token)
            );
            title.Lifetime.ThrowIfCancellationRequested();
            if (known.Granted is { } snapshot)
            {
                Game.Own<FirstLessons.Elsewhere>().Learnt = snapshot.serverFields?.tutorialFlags;
                return true;
            }
            if (tries == ProbeTries)
                return false;
            await Task.Delay(TimeSpan.FromSeconds(ProbeRestSeconds), title.Clock, title.Lifetime);
        }
    }

    bool CheckAccount()
    {
        string status = Account.AccountStatus;
        if (status == AccountStatusValues.Normal)
            return true;
        (string heading, string body) = AccountStatusTexts.Of(Account);
        if (status == AccountStatusValues.DeletionRequested)
            AskWhetherItGoes().Watch("an account that is to be deleted");
        else if (status == AccountStatusValues.Deleted)
            title.Tell(heading, body, Get("title.new_game"), StartupRetryTelemetry.ModeNone, status, () =>
            {
                NewPlayer.Ask(title, "account_deleted", AskStatus);
                return Task.CompletedTask;
            });
        else if (AccountStatusTexts.IsBlocked(status))
            title.Tell(heading, body, "", StartupRetryTelemetry.ModeNone, status, null);
        else
            title.Tell(heading, body, AuthUiMessages.RetryName, StartupRetryTelemetry.ModeAuthRetry, status, AskStatus);
        StartScene.AskFirst();
        // The next press may come here again, and must not leave two routines.
        _hold?.Stop();
        _hold = title.Run(Co_Hold(status));
        return false;
    }

    async Task AskStatus()
    {
        title.indicator.Start("UI_Loading_CheckAccount_Info");
        await ServerSignIn.AskAgain();
        await Go(TitleStep.Account);
    }

    async Task AskWhetherItGoes()
    {
        if (await title.DeletedAccount.Ask())
            await Go(TitleStep.Account);
    }

    /// <summary>Lets the player in without a press as soon as his account may play again.</summary>
    IEnumerator Co_Hold(string status)
    {
        while (Account.AccountStatus == status)
        {
            yield return Wait.While(() => Account.AccountStatus == status, AskAgainSeconds);
            if (Account.AccountStatus == status)
                yield return ServerSignIn.AskAgain();
        }
        if (status == AccountStatusValues.DeletionRequested)
            AccountDeletionRecoveryState.Clear();
        if (!title.notice.Object.IsOn && !title.question.Object.IsOn)
            yield break;
        title.notice.Hide();
        title.question.Hide();
        Go(TitleStep.Account).Watch("the way in");
    }

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
