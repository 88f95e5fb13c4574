using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>What the ways to another account ask of it, and how the player comes into it.</summary>
static class OtherAccount
{
    /// <summary>The server doesn't say whether the account has a game.</summary>
    public const string NotChecked = "account.data_unknown";

    /// <summary>Nobody has played with that login, or nobody has played in the account that it opens.</summary>
    public const string NoGame = "UI_Auth_RestoreNoData_Info",
        NoGameInAccount = "account.no_game_in_account";

    /// <summary>
    /// True for what a change asks about the account to which it leads, while the game still belongs to the last one.
    /// The server gets no other question then. So whoever adds one to a change adds its function here, too, or a test
    /// fails.
    /// </summary>
    public static bool MayAsk(string function, string uid)
    {
        if (OpenChange.LeadsTo != uid)
            return false;
        bool isOfChange =
            function
            is "gameAuthBootstrapUser"
                or "authGetRestorableAccountSummary"
                or "authSwapToExistingUid"
                or "accountStatusGet"
                or "opsGetTermsConfig"
                or "opsGetMyProfile";
        if (!isOfChange)
            Log.Info($"[account] {function} is not asked about the other account");
        return isOfChange;
    }

    /// <summary>Null when the server doesn't say whether the account may play.</summary>
    public static async Task<AccountStatusGetResponse?> AskStatus(string uid)
    {
        ServerAnswer<AccountStatusGetResponse> answer = await BackendClient.Ask(
            BackendClients.Account.GetAccountStatusAsync(CancellationToken.None)
        );
        bool isKnown = answer.Granted?.uid == uid && !string.IsNullOrWhiteSpace(answer.Granted.status);
        return isKnown ? answer.Granted : null;
    }

    public static bool HasGame(RestorableAccountSummaryResponse summary) =>
        summary.hasRestorableState || summary.hasAnyAuthorityData;

    /// <summary>Null when somebody has played in the account; otherwise the key of what the player reads.</summary>
    public static async Task<string?> WhyNoGame()
    {
        ServerAnswer<RestorableAccountSummaryResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.GetRestorableAccountSummaryAsync(CancellationToken.None)
        );
        return answer.Granted is not { } summary ? NotChecked
            : HasGame(summary) ? null
            : summary.hasLinkedAuth ? NoGameInAccount
            : NoGame;
    }

    /// <summary>Tells the server of the change. Its answer doesn't matter.</summary>
    public static Task Report(string? fromUid, string toUid) =>
        BackendClient.Ask(
            BackendClients.Auth.SwapToExistingUidAsync(
                new() { fromUid = fromUid ?? "", toUid = toUid },
                CancellationToken.None
            )
        );

    /// <summary>
    /// Makes that account the one that plays. The save of the previous account is written first, and not changed any
    /// more. Its calls that still wait for the server go with the restart, since the change may still fail.
    /// </summary>
    public static async Task Enter(AuthManager auth, AuthResult result, AccountStatusGetResponse? status)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.CanSave)
        {
            save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: true);
            await save.SaveToDisk();
            save.HoldBackForGood();
        }
        (PlayerDataService.AuthRecord record, bool isNew) = auth.PlayerData.UpsertAuthRecord(result);
        AccountScopedCacheCoordinator.End();
        AuthRuntimeContext.Instance.SetSession(result, record);
        AuthRuntimeContext.Instance.SetAccountStatus(status);
        OpenChange.Mark(AccountRestartStage.PersistTarget, $"isNew={isNew}");
        GameCloudSaveAdapter.RequestForceCloudPullOnNextBoot("existing_account_login");
    }
}
