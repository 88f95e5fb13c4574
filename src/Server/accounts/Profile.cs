/*
 * Each function here reads or changes the AccountProfile held by the account. Bootstrap fills in
 * the time of creation, on which its own answer about a new account depends. Status and Mine only
 * report, and both work out the standing for the present moment instead of passing on the stored
 * status. SwitchChannel changes the channel that Bootstrap and Mine then return.
 */
namespace Server;

/// <summary>
/// Creates the account, and tells the game who the player is, whether the account may play, and on which release
/// channel.
/// </summary>
static class Profile
{
    /// <summary>
    /// New profiles start with this value, and SwitchChannel compares stored ones with it. If the
    /// text changed, accounts that hold the old one would count as being outside the players'
    /// channel.
    /// </summary>
    public const string Players = "live";
    const string Developers = "dev";

    [Function("gameAuthBootstrapUser", IsOpenToAll = true)]
    static BootstrapUserResponse Bootstrap(Account account, BootstrapUserRequest asked)
    {
        AccountProfile profile = account.Get<AccountProfile>();
        // Later calls find the time set, so they keep it and answer created = false. The record
        // left of a deleted account keeps its time as well, so its owner doesn't count as new
        // either.
        bool isNew = profile.createdAt == 0;
        if (isNew)
            profile.createdAt = account.NowMs;
        account.Get<RewardTimeZone>().Begin(asked.rewardTimeZoneCandidate);
        // The name and e-mail address in the request are ignored: they prove nothing.
        return new()
        {
            uid = account.Id,
            created = isNew,
            profile = new()
            {
                uid = account.Id,
                provider = account.Get<OwnLogins>().Provider,
                isAnonymous = account.Get<OwnLogins>().IsGuest,
                ops = new() { releaseChannel = profile.releaseChannel },
            },
        };
    }

    /// <summary>
    /// A banned or suspended account gets an answer here, not an exception, so the game can show
    /// the reason.
    /// </summary>
    [Function("accountStatusGet", IsOpenToAll = true)]
    static AccountStatusGetResponse Status(Account account) =>
        account.Get<AccountProfile>().standing.ToResponse(account);

    [Function("opsGetMyProfile", IsOpenToAll = true)]
    static OpsMyProfileResponse Mine(Account account)
    {
        // The status follows the clock: once a suspension has run out, this reports the normal
        // status, or a pending request for deletion.
        AccountProfile profile = account.Get<AccountProfile>();
        AcceptedTerms terms = account.Get<AcceptedTerms>();
        return new()
        {
            uid = account.Id,
            releaseChannel = profile.releaseChannel,
            isAnonymous = account.Get<OwnLogins>().IsGuest,
            provider = account.Get<OwnLogins>().Provider,
            accountStatus = profile.standing.StatusAt(account.Now),
            ops = new() { releaseChannel = profile.releaseChannel },
            registeredCountry = profile.country,
            ageVerified = profile.isOldEnough,
            termsAcceptedVersion = terms.termsVersion,
            termsAcceptedTermsVersion = terms.termsVersion,
            termsAcceptedPrivacyVersion = terms.privacyVersion,
            termsMarketingAccepted = terms.isMarketingAccepted,
        };
    }

    /// <summary>
    /// Switches between the two release channels. Everybody may leave the developers' channel, but only developers may
    /// join it.
    /// </summary>
    [Function("opsSetMyReleaseChannel")]
    static OpsSetMyReleaseChannelResponse SwitchChannel(Account account)
    {
        AccountProfile profile = account.Get<AccountProfile>();
        string previous = profile.releaseChannel;
        // Only the way in is checked: an account on "dev" that is no developer's gets past this
        // and ends on "live".
        if (previous == Players && !account.IsDeveloper)
            throw new RefusedException("SELF_CHANNEL_TOGGLE_DISABLED", "This account is no developer's.");
        // The request names no channel, so a second call by a developer undoes the first.
        profile.releaseChannel = previous == Players ? Developers : Players;
        return new()
        {
            ok = true,
            uid = account.Id,
            releaseChannel = profile.releaseChannel,
            previous = previous,
        };
    }
}
