using Xunit;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

public sealed class KarmaPickTests
{
    /// <summary>
    /// The server compares it letter by letter: level, place in the offer, grade, hashes of gain and price, number of
    /// the blessing and a hash of its tags. The hash of the whole offer ends it.
    /// </summary>
    [Theory]
    [InlineData(0, "b,a", "26b879c9ff", "L3|i0|g2|pe40c292c|ne70c2de5|b7|t")]
    [InlineData(-1, null, "", "L3|i-1|g2|pe40c292c|ne70c2de5|b7|t811c9dc5|c-")]
    public void A_pick_is_told_in_few_letters(int index, string? tags, string hash, string start)
    {
        var card = new KarmaChoiceData
        {
            grade = 2,
            positiveEffectId = "a",
            negativeEffectId = "b",
            rewardBlessItemId = 7,
            rewardBlessTags = tags?.Split(',').ToList(),
        };
        string key = KarmaPick.KeyOf(3, card, index, hash);
        Assert.StartsWith(start, key);
        Assert.Equal(hash == "" ? "|c-" : "|c26b879c9", key[key.LastIndexOf('|')..]);
        Assert.True(key.Length <= 64);
    }
}
