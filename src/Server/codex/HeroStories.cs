/*
 * Keeps the ids of the stories whose reward the account has taken, and pays star gems for new
 * ones. A claim looks up the story, checks its heroes only if the id isn't in the list yet, notes
 * the id and then adds the gems. Claiming again succeeds with a reward of 0.
 */
namespace Server;

/// <summary>Gives a reward once for each story whose heroes have reached the required levels.</summary>
static class HeroStories
{
    const string NotReached = "ERR_HERO_DICTIONARY_REQUIREMENTS_NOT_MET";

    [Function("heroDictionaryGetState")]
    static HeroDictionaryStateResponse Get(Account account) =>
        new() { ok = true, claimedAchievementIds = [.. account.Get<ClaimedStories>().ids] };

    [Function("heroDictionaryClaimReward")]
    static HeroDictionaryClaimResponse Claim(Account account, HeroDictionaryClaimRequest asked)
    {
        List<string> claimed = account.Get<ClaimedStories>().ids;
        HeroStory story = account.Content.All<HeroStory>().FirstOrDefault(one => one.id == asked.achievementId)
            ?? throw new RefusedException("INVALID_ARGUMENT", $"There is no story \"{asked.achievementId}\".");
        bool isNew = !claimed.Contains(story.id);
        if (isNew)
        {
            if (!story.IsReached(account))
                throw new RefusedException("FAILED_PRECONDITION", NotReached);
            claimed.Add(story.id);
        }
        // With the default reward, the first claim gives 50 and a later one 0; adding 0 still
        // yields the balance for the answer.
        int reward = isNew ? story.shineCrystalReward : 0;
        return new()
        {
            ok = true,
            achievementId = story.id,
            claimedAchievementIds = [.. claimed],
            rewardAmount = reward,
            starGemBalance = Purse.Of(account).Add(Purse.StarGem, reward),
        };
    }
}

sealed class ClaimedStories
{
    public List<string> ids = [];
}
