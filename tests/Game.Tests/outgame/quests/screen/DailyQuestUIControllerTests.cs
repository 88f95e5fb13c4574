/*
 * Pins the exact numbers that BuildQuestClaimAllSignature gives for sets of quests and rewards.
 */
using OutGame.Backend;
using Xunit;

public sealed class DailyQuestUIControllerTests
{
    /// <summary>The signature is part of keys that are stored and sent, so these numbers must never change.</summary>
    const int OfNothing = 17,
        OfTwoQuests = 1483685525;

    [Fact]
    public void A_claim_for_all_has_the_same_signature_in_any_order_and_after_a_restart()
    {
        Assert.Equal(OfNothing, SignatureOf(null));
        Assert.Equal(OfTwoQuests, SignatureOf(["daily_kill", "daily_floors"], Gems, WithoutCount));
        // The other order and the empty id must not change the number. It must also be the same in
        // each process, which string.GetHashCode doesn't promise in .NET.
        Assert.Equal(OfTwoQuests, SignatureOf(["daily_floors", "", "daily_kill"], Gems, WithoutCount));
    }

    static QuestRewardEntryFb Gems => new() { itemId = "StarGem", count = 10 };
    static QuestRewardEntryFb WithoutCount => new() { itemId = "x" };

    static int SignatureOf(List<string>? quests, params List<QuestRewardEntryFb> rewards) =>
        DailyQuestUIController.BuildQuestClaimAllSignature(quests, rewards);
}
