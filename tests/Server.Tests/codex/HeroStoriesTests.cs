using Server;
using Xunit;

public sealed class HeroStoriesTests
{
    [Fact]
    public async Task A_story_pays_once_and_only_for_heroes_who_have_come_far_enough()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Contains("FAILED_PRECONDITION", (await Assert.ThrowsAsync<InvalidOperationException>(() => Claim(account, "first-watch", "1"))).Message, StringComparison.Ordinal);
        // Players can't raise them like that.
        await Assert.ThrowsAsync<InvalidOperationException>(() => Raise(account, PlayerType.Warrior));
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        await Raise(account, PlayerType.Warrior);
        await Raise(account, PlayerType.Mage);
        HeroDictionaryClaimResponse paid = await Claim(account, "first-watch", "1");
        Assert.Equal((50, 350L, "first-watch"), (paid.rewardAmount, paid.starGemBalance, Assert.Single(paid.claimedAchievementIds)));
        Assert.Equal((0, 350L), (await Claim(account, "first-watch", "2")) is var again ? (again.rewardAmount, again.starGemBalance) : default);
        Assert.Equal(["first-watch"], (await account.Ask<HeroDictionaryStateResponse>("heroDictionaryGetState")).claimedAchievementIds);
        await Assert.ThrowsAsync<InvalidOperationException>(() => Claim(account, "nobody", "3"));
    }

    static Task<HeroDictionaryClaimResponse> Claim(OneAccount account, string story, string key) =>
        account.Ask<HeroDictionaryClaimResponse>("heroDictionaryClaimReward", new HeroDictionaryClaimRequest { achievementId = story, idempotencyKey = key });

    static Task<CharactersAuthorityResponse> Raise(OneAccount account, PlayerType hero) =>
        account.Ask<CharactersAuthorityResponse>("gameCharactersBreakthrough", new CharactersTypeRequest { characterType = (int)hero, idempotencyKey = $"{hero}" });
}
