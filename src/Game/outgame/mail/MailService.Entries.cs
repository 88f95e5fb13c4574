public static partial class MailService
{
    const string Claimed = "claimed";

    /// <summary>Null for a letter without an id, since it could not be claimed.</summary>
    internal static MailItem? ConvertFirebaseMailEntry(MailboxBackendEntry? entry)
    {
        if (string.IsNullOrWhiteSpace(entry?.mailId))
            return null;
        // Upper and lower case don't matter, and a status that is missing or unknown counts as not
        // claimed.
        bool isClaimed = string.Equals(entry.status, Claimed, StringComparison.OrdinalIgnoreCase);
        long arrived = Seconds(entry.receivedAt);
        // A claimed letter takes its arrival as the time of its claim, and an unclaimed one has 0
        // there. Translations without a language and gifts without an id or a positive count are
        // dropped, but the letter itself stays.
        return new()
        {
            id = entry.mailId,
            subject = entry.subject,
            body = entry.body,
            language = entry.language,
            claimed = isClaimed,
            createdAt = arrived,
            claimedAt = isClaimed ? arrived : 0,
            expiresAt = Seconds(entry.expiresAt),
            templateId = string.IsNullOrEmpty(entry.sourceGlobalMailId) ? null : entry.sourceGlobalMailId,
            translations =
            [
                .. entry
                    .translations.Where(static text => !string.IsNullOrWhiteSpace(text.lang))
                    .Select(static text => new MailTranslation
                    {
                        lang = text.lang,
                        subject = text.subject,
                        body = text.body,
                    }),
            ],
            attachments =
            [
                .. entry
                    .rewards.Where(static gift => !string.IsNullOrWhiteSpace(gift.id) && gift.count > 0)
                    .Select(static gift => new MailAttachment { type = gift.id, amount = gift.count }),
            ],
        };

        // Cuts off the rest, so 1999 becomes 1. Zero and negative times become 0, which as an
        // expiry means that the letter never expires.
        static long Seconds(long milliseconds) => milliseconds > 0 ? milliseconds / 1000 : 0;
    }

    /// <summary>
    /// Adds up entries with the same id, so 5 and 3 of one item become 8. Ids are compared exactly
    /// as the server spells them.
    /// </summary>
    static Dictionary<string, int> ConvertFirebaseRewards(List<MailGrantedRewardDto> rewards)
    {
        Dictionary<string, int> sums = [];
        // A negative count isn't skipped but lowers the sum: 5 and -5 leave an entry of 0.
        foreach (MailGrantedRewardDto reward in rewards)
            if (!string.IsNullOrWhiteSpace(reward.itemId) && reward.count != 0)
                sums[reward.itemId] = sums.GetValueOrDefault(reward.itemId) + reward.count;
        return sums;
    }

    /// <summary>
    /// Removes letters with the same id, and puts the newest first. If one of two equal letters is claimed, that one is
    /// kept, since its gifts have been paid.
    /// </summary>
    internal static List<MailItem> DeduplicateMailbox(IEnumerable<MailItem> mails)
    {
        // Where the letter with each id stands in the kept list.
        Dictionary<string, int> places = [];
        List<MailItem> kept = [];
        foreach (MailItem mail in mails)
        {
            // The count before adding is the index that the new letter gets, so both steps must
            // stay together.
            if (places.TryAdd(mail.id, kept.Count))
                kept.Add(mail);
            else if (IsPreferableMailItem(mail, kept[places[mail.id]]))
                kept[places[mail.id]] = mail;
        }
        // The sort is stable: letters of the same second stay in the order in which their ids
        // first came.
        return [.. kept.OrderByDescending(static mail => mail.createdAt)];
    }

    /// <summary>
    /// Compares the claim first, then its time, then the arrival: a claimed letter from 100 beats
    /// an unclaimed one from 200. On a full tie the existing letter stays.
    /// </summary>
    static bool IsPreferableMailItem(MailItem candidate, MailItem existing) =>
        candidate.claimed != existing.claimed ? candidate.claimed
        : candidate.claimedAt != existing.claimedAt ? candidate.claimedAt > existing.claimedAt
        : candidate.createdAt > existing.createdAt;
}
