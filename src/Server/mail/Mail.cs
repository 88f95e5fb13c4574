using System.Diagnostics.CodeAnalysis;

namespace Server;

/// <summary>A letter in the player's mailbox.</summary>
sealed class Mail
{
    public string id = "";

    /// <summary>In milliseconds since 1970, like the next field.</summary>
    public long receivedAt;

    /// <summary>0 if it never expires.</summary>
    public long expiresAt;
    public bool isClaimed;

    /// <summary>In milliseconds since 1970; 0 until it is claimed.</summary>
    public long claimedAt;

    /// <summary>Deleted letters are kept as a note, or they would be delivered again.</summary>
    public bool isDeleted;

    /// <summary>
    /// The texts and gifts of a letter that only this player has received. They are null for a letter to everybody,
    /// whose texts and gifts are in the content.
    /// </summary>
    public List<MailText>? texts;
    public List<Gift>? gifts;

    [MemberNotNullWhen(false, nameof(texts))]
    public bool IsForAll => texts is null;

    /// <summary>Whether the player can see the letter. Claimed letters disappear after a while too.</summary>
    /// <param name="wasTakenInTime">The player has taken its gifts before it expired, however long ago.</param>
    public bool IsThere(Account account, bool wasTakenInTime = false)
    {
        bool hasExpired = expiresAt != 0 && account.NowMs >= expiresAt && !wasTakenInTime,
            wasClaimedLongAgo = isClaimed && account.NowMs >= ReadUntil(account);
        if (isDeleted || hasExpired || wasClaimedLongAgo)
            return false;
        // This host may have older content than the others, and no gifts for a letter that they have delivered.
        return !IsForAll || account.Content.Find<MailOffer>(id) is not null;
    }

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
