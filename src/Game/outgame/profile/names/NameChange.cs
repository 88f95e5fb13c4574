using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Gives the player another name. The first one is free.</summary>
public static class NameChange
{
    public static int Price => Game.Of<Content>().Get<Economy>(Economy.ResourceName).displayNamePrice;

    /// <summary>He must be asked first.</summary>
    public static bool RequiresDisplayNameChangeConfirm(ProfileMineDto profile) => profile.displayNameChangeCount > 0 || profile is { displayNameNormalized.Length: > 0, profileUpdatedAt: > 0 };

    /// <summary>The answer counts also when its popup has closed meanwhile, since it may have cost something.</summary>
    /// <returns>What was wrong; null when he is called so from now on.</returns>
    public static async Task<NameHint?> Submit(string name)
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        try
        {
            // What he has earned a moment ago may be what he pays with.
            await DurableOutboundQueue.FinishFlushAsync(PurseCalls.Uid);
            ProfileUpdateDisplayNameResponse answer = await UserProfileService.Instance.UpdateDisplayNameAsync(name, CancellationToken.None);
            // Who is called so already has asked before, and perhaps paid without hearing of it.
            if (answer.starGemCharged > 0 || !answer.changed) await ReadPurse(account);
            return answer is { ok: true, profile: not null } ? null : NameHint.Failed;
        }
        catch (BackendApiException refusal)
        {
            Log.Info($"[profile] the name was refused: {refusal.Code}");
            return NameHint.Of(refusal, name);
        }
        catch (BackendCallException)
        {
            if (account != AccountScopedCacheCoordinator.CurrentGeneration) return NameHint.Failed;
            // It may have been taken, and paid, all the same.
            ProfileMineDto? now = await UserProfileService.Instance.TryGetMineAsync(forceRefresh: true);
            await ReadPurse(account);
            return now?.displayName == name ? null : NameHint.Failed;
        }
    }

    static async Task ReadPurse(int account)
    {
        if (account == AccountScopedCacheCoordinator.CurrentGeneration && UserCurrencyManager.InstanceOrNone is { } purse) await purse.SyncBalancesAsync(silent: true);
    }
}
