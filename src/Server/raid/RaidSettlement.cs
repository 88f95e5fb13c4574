using System.Globalization;

namespace Server;

/// <summary>
/// Ends a season for a player who took part in it: sends a letter with the rewards for the player's place.
/// </summary>
static class RaidSettlement
{
    const string Letter = "border_blockade_settlement";

    /// <summary>
    /// Takes back the letter of a season that goes on, because it seemed to be over while the clock was ahead. The
    /// letter is sent again at the real end.
    /// </summary>
    public static void Reopen(Account account, RaidSeason season) => Mailbox.TakeBack(account, IdOf(season));

    /// <summary>
    /// Sends the letter, whenever the player returns after the end. The season's ranking doesn't change any more.
    /// </summary>
    public static void Close(Account account, string eventId)
    {
        if (RaidSeason.Find(account, eventId) is not { } season)
            return;
        var places = new Places(account.Board(season.ContentId), Travellers.On(account, season));
        if (places.Mine is not { } place)
            return;
        List<RaidPrize> prizes = season
            .Config.presentation.rankingRewards.Find(tier => place <= tier.lastPlace)
            ?.rewards
            ?? [];
        foreach (RaidPrize frame in prizes.Where(static prize => prize.profileFrameId.Length > 0))
            PlayerFace.WinFrame(account, frame.profileFrameId);
        MailOffer letter = account.Content.Get<MailOffer>(prizes.Count > 0 ? Letter : $"{Letter}_without_gifts");
        Mailbox.Send(
            account,
            IdOf(season),
            Words
                .Offered(account.Content)
                .OrderBy(static language => language.Name != GameLanguage.English)
                .Select(Write),
            prizes
                .Where(static prize => prize.item is not null)
                .Select(static prize => new Gift { item = prize.item!.Value, count = prize.amount }),
            letter.days
        );

        // The game can't fill numbers into the texts, so they are sent complete in all languages. English comes first,
        // as the one for players whose language is missing.
        MailText Write(GameLanguage language)
        {
            Words words = Words.In(account.Content, language.Name);
            return new()
            {
                language = language.Name,
                subject = Fill(words[letter.texts[0].subject]),
                body = Fill(words[letter.texts[0].body]),
            };
        }

        string Fill(string text) => string.Format(CultureInfo.InvariantCulture, text, season.Number, place);
    }

    static string IdOf(RaidSeason season) => $"{Letter}_{season.ContentId}";
}
