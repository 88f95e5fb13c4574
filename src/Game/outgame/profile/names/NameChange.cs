using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Gives the player another name. The first one is free.</summary>
public static class NameChange
{
    public static int Price => Game.Of<Content>().Get<Economy>(Economy.ResourceName).displayNamePrice;

    /// <summary>Whether the change costs something, so that the player must be asked first.</summary>
    public static bool RequiresDisplayNameChangeConfirm(ProfileMineDto profile) =>
        profile.displayNameChangeCount > 0 || profile is { displayNameNormalized.Length: > 0, profileUpdatedAt: > 0 };

    /// <summary>
    /// Sends the name to the server. The answer is applied even if the popup has closed meanwhile, since the name may
    /// have cost something.
    /// </summary>
    /// <returns>What was wrong; null when the player has the new name.</returns>
    public static async Task<NameHint?> Submit(string name)
    {
        // The player may pay with gems that he has earned a moment ago.
        await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
        ServerAnswer<ProfileUpdateDisplayNameResponse> answer = await BackendClient.Ask(
            UserProfileService.Instance.UpdateDisplayNameAsync(name, CancellationToken.None)
        );
        if (answer.Problem is BackendApiException refusal)
            return NameHint.Of(refusal, name);
        if (answer.Said is { } told)
        {
            // If the name hasn't changed, an earlier try whose answer was lost may have changed it already, and paid
            // for it.
            if (told.starGemCharged > 0 || !told.changed)
                await ReadPurse();
            return told is { ok: true, profile: not null } ? null : NameHint.Failed;
        }
        // The server may have changed the name, and taken the price, although its answer was lost.
        ProfileMineDto? now = await UserProfileService.Instance.TryGetMineAsync(forceRefresh: true);
        await ReadPurse();
        return now?.displayName == name ? null : NameHint.Failed;
    }

    static Task ReadPurse() => UserCurrencyManager.Instance.Currencies.Read();
}
