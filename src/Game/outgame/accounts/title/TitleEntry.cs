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
    const int MostFetches = 2;
    const float FetchSeconds = 10,
        RestSeconds = 1.5f,
        AskAgainSeconds = 60;

    Routine? _hold;

    /// <summary>The newest question for his save; null for none.</summary>
    Task? _fetch;

    static AuthRuntimeContext Account => AuthRuntimeContext.Instance;
    static PullAtBootResult Fetched => Game.Of<ICloudSave>().BuildLastPullResult();

    /// <summary>
    /// Otherwise he would play in the game of whoever has played here before, or in an empty one in place of his own.
    /// </summary>
    static bool HasSave =>
        Fetched.fetchSucceeded && SaveLoadDataManager.Instance.LocalOwnerUid == AuthRuntimeContext.Uid;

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

    /// <summary>False when the player has to do something first, and was told so.</summary>
    Task<bool> Take(TitleStep step) =>
        step switch
        {
            TitleStep.Account => Task.FromResult(CheckAccount()),
            TitleStep.Age => CheckAge(),
            TitleStep.Save => FetchSave(),
            TitleStep.Terms => AskTerms(),
            TitleStep.Services => BeginServices(),
            TitleStep.Preload => Task.FromResult(Preload()),
            TitleStep.Game => Task.FromResult(EnterGame()),
        };

    /// <summary>True for a step that waits for an answer of a player who stands in his camp.</summary>
    static Task<bool> IsOpen(TitleStep step) =>
        step switch
        {
            TitleStep.Terms => AreTermsNew(),
            // Each sign-in looks at the account, and the question of age is switched off.
            TitleStep.Account or TitleStep.Age => Task.FromResult(false),
            // These ask nothing.
            TitleStep.Save or TitleStep.Services or TitleStep.Preload or TitleStep.Game => Task.FromResult(false),
        };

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

    async Task<bool> FetchSave()
    {
        title.indicator.Reach(0.52f);
        if (await TryFetch())
            return true;
        const string Reason = "title_pre_terms_online_required";
        if (Fetched.isUnreadable)
            Tell("UI_RequireUpdate_Title", "UI_RequireUpdate_Description", "save_of_newer_version");
        else if (Fetched.fetchSucceeded)
            Tell("title.closed", "signin.no_save", "save_not_in_place");
        else if (!title.TellOffline(Reason))
            title.TellConnection(Reason, () => Go(TitleStep.Save));
        return false;

        void Tell(string heading, string body, string reason) =>
            title.Tell(
                Get(heading),
                Get(body),
                AuthUiMessages.RetryName,
                StartupRetryTelemetry.ModePreloadRetry,
                reason,
                () => Go(TitleStep.Save)
            );
    }

    /// <summary>Fetches his save, unless the sign-in has done so. False after two more tries without it.</summary>
    async Task<bool> TryFetch()
    {
        for (int tries = 0; !HasSave; tries++)
        {
            if (tries == MostFetches)
                return false;
            if (tries > 0)
                await Task.Delay(TimeSpan.FromSeconds(RestSeconds), title.Clock, title.Lifetime);
            title.indicator.Start("UI_Loading_CheckConnection_Info");
            // On a slow line the same answer is awaited for longer.
            if (_fetch is not { IsCompleted: false })
                _fetch = Game.Of<ICloudSave>()
                    .PullAtBootAsync(AuthRuntimeContext.Uid, isNewAccount: false, preferCloudEvenIfNoRun: false);
            try
            {
                await _fetch.WaitAsync(TimeSpan.FromSeconds(FetchSeconds), title.Clock, title.Lifetime);
            }
            catch (TimeoutException)
            {
                Log.Info("[title] the server takes too long to bring the save");
            }
        }
        return true;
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

    bool EnterGame()
    {
        title.EnterGame();
        return true;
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
