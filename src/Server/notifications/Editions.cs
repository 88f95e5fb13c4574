using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// Finds out whether something that games have read before has changed since. An "edition" is a short text that changes
/// with it.
/// </summary>
sealed class Editions
{
    readonly string _notices,
        _shop,
        _boards,
        _events;

    Editions(Content content)
    {
        _notices = Of(content.All<Notice>());
        _shop = Of([.. content.All<StorePackage>(), .. content.All<ExchangePage>()]);
        _boards = Of(content.All<PrizeBoard>());
        _events = Of(content.All<ServerEvent>());
    }

    /// <summary>The current editions, each with the type of the message that reports a change.</summary>
    public static IEnumerable<(string Type, string Edition)> Now(Account account)
    {
        Content content = account.Content;
        Editions made = content.Own(static content => new Editions(content));
        return
        [
            ("mailbox_changed", Mailbox.Open(account).Box.Edition(account)),
            (
                PushQueue.NoticeChanged,
                $"{made._notices} {string.Join(' ', Notices.Today(account).Select(static notice => notice.Name))}"
            ),
            // The day is part of it, since the shop's pages show how many exchanges are left today.
            ("shop_catalog_changed", $"{made._shop} {account.Day}"),
            (
                "gacha_config_changed",
                $"{made._boards} {Begun(content.All<PrizeBoard>().Select(static board => board.round))}"
            ),
            (
                "generic_event_changed",
                $"{made._events} {Begun(content.All<ServerEvent>().Select(static one => one.round))}"
            ),
        ];

        string Begun(IEnumerable<Round> rounds) =>
            string.Join(
                ' ',
                from round in rounds
                let days = round.At(account.NowMs)
                select days.From <= account.NowMs ? days.From / GameDays.DayMs : 0
            );
    }

    static string Of(IEnumerable<ContentRecord> records)
    {
        var json = new WireJson();
        return Convert.ToHexStringLower(
            SHA256.HashData(
                Encoding.UTF8.GetBytes(string.Concat(records.Select(record => record.Name + json.Write(record))))
            )
        )[..8];
    }
}
