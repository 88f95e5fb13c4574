using System.Globalization;

namespace Server;

/// <summary>
/// Letters that the game may send to its own player, with something that was earned but couldn't be given at once. The
/// server decides what they contain and ignores the gifts named in the request.
/// </summary>
static class EarnedLetters
{
    const string GivenBack = "event_mode_entry_rollback";
    const int LongestId = 300;

    [Function("mailGrantSelf")]
    static MailGrantSelfResponse Grant(Account account, MailGrantSelfRequest asked) =>
        asked.reasonCode switch
        {
            EarnedMail.ForLessons => new()
            {
                ok = true,
                mailId = EarnedMail.LessonsLetter,
                addedMailIds = Mailbox.Send(account, EarnedMail.LessonsLetter) ? [EarnedMail.LessonsLetter] : [],
            },
            EarnedMail.ForKeys => GiveBackKeys(account, asked.idempotencyKey),
            _ => new(),
        };

    /// <param name="entry">
    /// The id of an entry into a special mode whose run never began, as "event_refund:mode:key:count:level:attempt".
    /// </param>
    static MailGrantSelfResponse GiveBackKeys(Account account, string entry)
    {
        if (
            entry.Length > LongestId
            || entry.Split(':', 6) is not ["event_refund", _, var called, var said, _, { Length: > 0 } attempt]
            || Purse.FindKey(called) is not { } key
        )
            return new();
        if (!int.TryParse(said, NumberStyles.None, CultureInfo.InvariantCulture, out int keys) || keys < 1)
            return new();
        // If the entry was paid for here, its keys are refunded. Otherwise the game has taken them from the purse
        // before, and the rules for gains decide whether they can be given back.
        if (account.Get<EventEntries>().Find(attempt) is { } paid)
        {
            if (paid.key != key || paid.keys < 1 || !paid.TryClose(account, out _))
                return new();
            keys = paid.keys;
        }
        else if (!Gains.TryTake(account, key, keys, GivenBack))
            return new();
        MailOffer letter = account.Content.Get<MailOffer>(EarnedMail.ForKeys);
        return Mailbox.Send(
            account,
            entry,
            letter.texts,
            [new() { item = Enum.Parse<ItemIDType>(key, ignoreCase: true), count = keys }],
            letter.days
        )
            ? new()
            {
                ok = true,
                mailId = entry,
                addedMailIds = [entry],
            }
            : new();
    }
}
