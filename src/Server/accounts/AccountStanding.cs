using System.Globalization;

namespace Server;

/// <summary>
/// Whether an account may play. The operators decide it, and every call checks it here, because a game could be changed
/// to ignore it.
/// </summary>
sealed class AccountStanding
{
    /// <summary>One of <see cref="AccountStatusValues"/>.</summary>
    public string status = AccountStatusValues.Normal;

    /// <summary>When a suspension ends, in milliseconds since 1970; 0 for never.</summary>
    public long until;

    /// <summary>In milliseconds since 1970.</summary>
    public long since;

    /// <summary>
    /// When the account will be deleted because its owner has asked for it, in milliseconds since 1970; 0 for never.
    /// </summary>
    public long goesAt;

    /// <summary>The reason that is shown to the player.</summary>
    public string reason = "";

    public string StatusAt(DateTimeOffset now)
    {
        if (IsOver(goesAt, now))
            return AccountStatusValues.Deleted;
        string current = IsOver(until, now) ? AccountStatusValues.Normal : status;
        // A suspension only hides its player's request for deletion.
        return current == AccountStatusValues.Normal && goesAt > 0 ? AccountStatusValues.DeletionRequested : current;
    }

    /// <exception cref="RefusedException">The account is banned, suspended or deleted.</exception>
    public void EnsureMayPlay(DateTimeOffset now)
    {
        string current = StatusAt(now);
        if (current is AccountStatusValues.Banned or AccountStatusValues.Suspended or AccountStatusValues.Deleted)
            throw new RefusedException("ACCOUNT_BLOCKED", $"This account is {current}.");
    }

    public AccountStatusGetResponse ToResponse(Account account)
    {
        var answer = new AccountStatusGetResponse { uid = account.Id, status = StatusAt(account.Now) };
        // After a suspension its reason is no longer shown, even if the account still has a request for deletion.
        if (answer.status != AccountStatusValues.Normal && answer.status == status)
            answer.reason = reason;
        if (answer.status == AccountStatusValues.Suspended && until > 0)
            answer.suspendedUntil = Account.SecondOf(until);
        if (answer.status == AccountStatusValues.Banned)
        {
            answer.bannedAt = Account.SecondOf(since);
            answer.contact = account.Contact;
        }
        // The operators can set this status too, and then there is no date.
        if (answer.status == AccountStatusValues.DeletionRequested && goesAt > 0)
            answer.deletionScheduledAt = Account.SecondOf(goesAt);
        return answer;
    }

    static bool IsOver(long time, DateTimeOffset now) => time > 0 && time <= now.ToUnixTimeMilliseconds();
}
