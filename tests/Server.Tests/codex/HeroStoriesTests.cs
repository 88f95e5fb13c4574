/*
 * Tests that a hero story pays its gems once for an account. The claim is refused at first; then
 * two heroes break through, for which the account starts with ten fragments of two kinds, and the
 * same claim pays 50.
 */
using Xunit;

public sealed class HeroStoriesTests
{
    [Fact]
    public async Task A_story_pays_once_and_only_for_heroes_who_have_come_far_enough()
    {
        await using OneAccount account = await OneAccount.StartWith(
            new() { item = ItemIDType.FragmentBronik, count = 10 },
            new() { item = ItemIDType.FragmentBelfa, count = 10 }
        );
        Assert.Contains(
            "FAILED_PRECONDITION",
            await OneAccount.Refusal(() => Claim(account, "first-watch", "1")),
            StringComparison.Ordinal
        );
        // The breakthroughs come after the refused claim, so that they alone explain the change.
        // The hero's name as key keeps the two requests apart.
        foreach (PlayerType hero in (PlayerType[])[PlayerType.Warrior, PlayerType.Mage])
            await account.Ask<CharactersAuthorityResponse>(
                "gameCharactersBreakthrough",
                new CharactersTypeRequest { characterType = (int)hero, idempotencyKey = $"{hero}" }
            );
        HeroDictionaryClaimResponse paid = await Claim(account, "first-watch", "1");
        Assert.Equal((50, OneAccount.FirstGems + 50L), (paid.rewardAmount, paid.starGemBalance));
        Assert.Equal(["first-watch"], paid.claimedAchievementIds);
        // The key is new, so the pay of 0 comes from the story being claimed already, not from a
        // repeated request.
        HeroDictionaryClaimResponse again = await Claim(account, "first-watch", "2");
        Assert.Equal((0, OneAccount.FirstGems + 50L), (again.rewardAmount, again.starGemBalance));
        Assert.Equal(
            ["first-watch"],
            (await account.Ask<HeroDictionaryStateResponse>("heroDictionaryGetState")).claimedAchievementIds
        );
        // An unknown story makes the call throw, so there is no answer to compare.
        await Assert.ThrowsAsync<InvalidOperationException>(() => Claim(account, "nobody", "3"));
    }

    static Task<HeroDictionaryClaimResponse> Claim(OneAccount account, string story, string key) =>
        account.Ask<HeroDictionaryClaimResponse>(
            "heroDictionaryClaimReward",
            new HeroDictionaryClaimRequest { achievementId = story, idempotencyKey = key }
        );
}
