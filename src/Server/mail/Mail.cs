using System.Diagnostics.CodeAnalysis;

namespace Server;

/// <summary>A letter that has arrived.</summary>
sealed class Mail
{
    public string id = "";

    /// <summary>In milliseconds since 1970, as the next.</summary>
    public long receivedAt;

    /// <summary>0 for never.</summary>
    public long expiresAt;
    public bool isClaimed;

    /// <summary>In milliseconds since 1970; 0 until it is claimed.</summary>
    public long claimedAt;

    /// <summary>The letter is still remembered, or it would come again.</summary>
    public bool isDeleted;

    /// <summary>
    /// What a letter to this player alone says and holds. Null for one to everybody: that stands in the content.
    /// </summary>
    public List<MailText>? texts;
    public List<Gift>? gifts;

    [MemberNotNullWhen(false, nameof(texts))]
    public bool IsForAll => texts is not { Count: > 0 };

    /// <summary>
    /// A letter that was read goes after a while, too. One to everybody isn't there where the content doesn't have it:
    /// this host may only be behind the others, and would give nothing for it.
    /// </summary>
    public bool IsThere(Account account) =>
        !isDeleted
        && (expiresAt == 0 || account.NowMs < expiresAt)
        && (!isClaimed || account.NowMs < ReadUntil(account))
        && (!IsForAll || account.Content.Find<MailOffer>(id) is not null);

    public bool IsLongOver(Account account) =>
        (expiresAt > 0 && account.IsLongOver(expiresAt)) || (isClaimed && account.IsLongOver(ReadUntil(account)));

    public void Throw()
    {
        isDeleted = true;
        texts = null;
        gifts = null;
    }

    long ReadUntil(Account account) => claimedAt + account.Economy.readLetterDays * GameDays.DayMs;
}
