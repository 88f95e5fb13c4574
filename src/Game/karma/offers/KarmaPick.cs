using System.Globalization;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// Writes into the report of the run which card was taken. A short key is enough for the server to compare the offer
/// with the one that it would have drawn.
/// </summary>
public static class KarmaPick
{
    const int LongestKey = 64,
        LongestHash = 8;

    /// <param name="index">The card's place in the offer, or <see cref="KarmaOffers.NoCard"/>.</param>
    public static void Record(int level, in KarmaChoiceData card, int index, string? cardsHash)
    {
        if (!RunSessionReportBuffer.HasAnyActive)
            return;
        RunSessionReportBuffer.RecordKarmaPick(KeyOf(level, card, index, cardsHash));
        RunSessionReportBuffer.PersistNow();
    }

    public static string KeyOf(int level, in KarmaChoiceData card, int index, string? cardsHash)
    {
        string tags = string.Join(',', (card.rewardBlessTags ?? []).Order(StringComparer.Ordinal));
        string hash = string.IsNullOrEmpty(cardsHash) ? "-" : cardsHash.Replace('|', '_');
        string key = string.Create(
            CultureInfo.InvariantCulture,
            $"L{level}|i{index}|g{card.grade}|p{Short(card.positiveEffectId)}|n{Short(card.negativeEffectId)}|"
                + $"b{card.rewardBlessItemId}|t{Short(tags)}|c{hash[..Math.Min(hash.Length, LongestHash)]}"
        );
        return key[..Math.Min(key.Length, LongestKey)];
    }

    static string Short(string? id) => StableHash.Of(id).ToString("x8", CultureInfo.InvariantCulture);
}
