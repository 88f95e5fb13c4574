using System.Globalization;

namespace Server;

/// <summary>
/// Whether an account may play. Set by those who run the server, and looked at in every call: what a game believes of
/// itself protects nobody.
/// </summary>
sealed class AccountStanding
{
    /// <summary>One of <see cref="AccountStatusValues"/>.</summary>
    public string status = AccountStatusValues.Normal;

    /// <summary>In milliseconds since 1970; 0 for a status without an end.</summary>
    public long until;

    /// <summary>In milliseconds since 1970.</summary>
    public long since;

    /// <summary>When the account is deleted, as its player wishes. In milliseconds since 1970; 0 for never.</summary>
    public long goesAt;

    /// <summary>The reason, as its player reads it.</summary>
    public string reason = "";

    public string StatusAt(DateTimeOffset now)
    {
        if (IsOver(until, now))
            return AccountStatusValues.Normal;
        return IsOver(goesAt, now) ? AccountStatusValues.Deleted : status;
    }

    /// <exception cref="RefusedException">It may not.</exception>
    public void EnsureMayPlay(DateTimeOffset now)
    {
        string current = StatusAt(now);
        if (current is AccountStatusValues.Banned or AccountStatusValues.Suspended or AccountStatusValues.Deleted)
            throw new RefusedException("ACCOUNT_BLOCKED", $"This account is {current}.");
    }

    public AccountStatusGetResponse ToResponse(Account account)
    {
        var answer = new AccountStatusGetResponse { uid = account.Id, status = StatusAt(account.Now) };
        if (answer.status != AccountStatusValues.Normal)
            answer.reason = reason;
        if (answer.status == AccountStatusValues.Suspended && until > 0)
            answer.suspendedUntil = Account.SecondOf(until);
        if (answer.status == AccountStatusValues.Banned)
        {
            answer.bannedAt = Account.SecondOf(since);
            answer.contact = account.Contact;
        }
        if (answer.status == AccountStatusValues.DeletionRequested && goesAt > 0)
            answer.deletionScheduledAt = Account.SecondOf(goesAt);
        return answer;
    }

    static bool IsOver(long time, DateTimeOffset now) => time > 0 && time <= now.ToUnixTimeMilliseconds();
}
