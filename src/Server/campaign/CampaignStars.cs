namespace Server;

/// <summary>Gives the rewards for stars, and the missing stars of stages that the hero has outgrown.</summary>
static class CampaignStars
{
    const string NotEnoughStars = "ERR_NOT_ENOUGH_STARS";

    static CampaignRules Rules(Account account) => account.Content.Get<CampaignRules>(CampaignRules.ResourceName);

    /// <summary>
    /// Gives all stars of the stages that the hero has outgrown. His combat power is the device's word. It includes
    /// what his breakthroughs and supporters add, which only the game can count, so <see cref="OwnedPower"/> would
    /// refuse honest players. Lying gains little: the feats that win the same stars in a run are its word too.
    /// </summary>
    [Function("gameCampaignAutoClearStars", Again = nameof(TellNow), Fresh = "campaignProgress")]
    static CampaignAutoClearStarsResponse AutoClear(Account account, CampaignAutoClearStarsRequest asked)
    {
        var answer = new CampaignAutoClearStarsResponse
        {
            ok = true,
            upgradedRoutes = [],
            skippedRoutes = [],
        };
        var seen = new HashSet<Stage>();
        int unknown = 0;
        foreach (CampaignAutoClearCandidate candidate in asked.candidates)
        {
            if (candidate.route is not { } route)
                continue;
            // Unknown stages are counted but not listed: the answer is stored, and a request could invent any number of
            // names.
            if (Chapters.FindStage(account, route) is not { } stage || !seen.Add(stage))
                unknown++;
            else if (!IsOutgrown(account, route, stage, asked.playerCombatPower))
                answer.skippedRoutes.Add(route);
            else if (Campaign.WinAllStars(account, route))
                answer.upgradedRoutes.Add(route);
            else
                answer.unchangedCount++;
        }
        answer.upgradedCount = answer.upgradedRoutes.Count;
        answer.skippedCount = answer.skippedRoutes.Count + unknown;
        return TellNow(account, answer);
    }

    /// <summary>
    /// Whether the stage was cleared and its enemies are far too weak for a hero with this combat power.
    /// </summary>
    static bool IsOutgrown(Account account, CampaignStageRoute route, Stage stage, int power)
    {
        if (route.difficulty != CampaignDifficulty.Normal || !Campaign.IsCleared(account, route))
            return false;
        double recommended = RecommendedPower.Of(
            stage.enemyHpMultiplier,
            stage.enemyAtkMultiplier,
            Rules(account).recommendedCombatPowerCoefficient
        );
        return power >= recommended * Chapters.PowerRatio(account, route);
    }

    static CampaignAutoClearStarsResponse TellNow(Account account, CampaignAutoClearStarsResponse answer)
    {
        answer.campaignProgress = Campaign.Of(account);
        answer.etag = Journey.Of(account).Tag;
        return answer;
    }

    /// <summary>
    /// Gives each reward once. Those that were taken before are left out, and the others are still given.
    /// </summary>
    [Function("campaignClaimStarRewards")]
    static CampaignClaimStarRewardsResponse Claim(Account account, CampaignClaimStarRewardsRequest asked)
    {
        CampaignProgressData progress = Campaign.Of(account);
        int stars = Campaign.Stars(account);
        List<StarGift> gifts =
        [
            .. Rules(account).starRewardMilestones.Where(gift => asked.rewardIds.Contains(gift.rewardId)),
        ];
        var answer = new CampaignClaimStarRewardsResponse
        {
            campaignProgress = progress,
            totalNormalStars = stars,
            etag = Journey.Of(account).Tag,
            newStarGemBalance = Purse.Of(account)[Purse.StarGem],
        };
        if (gifts.Count == 0 || gifts.Exists(gift => gift.requiredStars > stars))
        {
            answer.error = NotEnoughStars;
            return answer;
        }
        gifts.RemoveAll(gift => progress.claimedStarRewardIds.Contains(gift.rewardId));
        progress.claimedStarRewardIds.AddRange(gifts.Select(gift => gift.rewardId));
        answer.ok = true;
        answer.claimedRewardIds = [.. gifts.Select(gift => gift.rewardId)];
        answer.rewardAmount = gifts.Sum(gift => gift.shineCrystalAmount);
        answer.rewardItemId = Purse.StarGem;
        answer.newStarGemBalance = Purse.Of(account).Add(Purse.StarGem, answer.rewardAmount);
        return answer;
    }
}
