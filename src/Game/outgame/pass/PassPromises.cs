using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static PassService;

/// <summary>
/// Claims in a pass with points. The server knows all its points, so the player gets his rewards at once, while the
/// claim waits in the queue. <see cref="PassRewardClaims"/> are for all other passes.
/// </summary>
static class PassPromises
{
    /// <param name="taken">Shows the pass, whose rewards look taken now.</param>
    /// <returns>False for another kind of pass, whose rewards have to be asked for.</returns>
    public static async Task<bool> TryTakeAll(BattlePassDetail pass, Action<BattlePassDetail> taken)
    {
        int reached = GetReachedPassLevel(pass);
        Dictionary<string, int> rewards = RewardsOf(pass, reached);
        if (!PassKind.Of(pass).HasPoints || rewards.Count == 0)
            return false;
        List<QuestRewardEntryFb> preview =
        [
            .. rewards
                .Where(static reward =>
                    RewardGrantDictionaryMapper.NormalizeRewardPopupKey(reward.Key) == nameof(ItemIDType.StarGem)
                )
                .Select(static reward => new QuestRewardEntryFb
                {
                    itemId = nameof(ItemIDType.StarGem),
                    count = reward.Value,
                }),
        ];
        await RewardClaim.AtOnce(
            [
                PassClaimMessage.Of(
                    AuthRuntimeContext.Uid,
                    pass.passId,
                    reached,
                    SignatureOf(pass, reached, preview),
                    preview
                ),
            ],
            GrantedThings.Of(RewardSettlement.From(rewards)),
            Take,
            () => PassReads.WereHad(pass.passId, reached)
        );
        return true;

        void Take()
        {
            MarkPendingPassClaimedLevels(
                pass.passId,
                reached,
                pass.premiumPurchased ? reached : pass.premiumClaimedLevel
            );
            Game.Own<TakenPassLevels>().PutOn(pass);
            taken(pass);
        }
    }

    /// <summary>
    /// A number for the rewards that can be taken now. It is part of a stored key, so it is the same after a restart.
    /// </summary>
    public static int SignatureOf(BattlePassDetail pass, int reached, IReadOnlyList<QuestRewardEntryFb> preview)
    {
        const int Start = 17,
            Factor = 31;
        int sum = Start;
        Add(reached);
        Add(pass.premiumPurchased ? 1 : 0);
        Add(pass.freeClaimedLevel);
        Add(pass.premiumClaimedLevel);
        foreach (BattlePassTierEntry tier in pass.tiers)
        {
            if (tier.tier > reached)
                continue;
            if (pass.freeClaimedLevel < tier.tier)
                Add(ClaimKeys.HashOf($"free:{tier.tier}"));
            if (pass.premiumPurchased && pass.premiumClaimedLevel < tier.tier)
                Add(ClaimKeys.HashOf($"premium:{tier.tier}"));
        }
        foreach (
            QuestRewardEntryFb reward in preview
                .OrderBy(static reward => reward.itemId, StringComparer.Ordinal)
                .ThenBy(static reward => reward.count)
        )
        {
            Add(ClaimKeys.HashOf(reward.itemId));
            Add(reward.count);
        }
        return sum;

        void Add(int part) => sum = unchecked(sum * Factor + part);
    }

    /// <summary>The amounts of all that can be taken, by the names of the things.</summary>
    public static Dictionary<string, int> RewardsOf(BattlePassDetail pass, int reached)
    {
        List<BattlePassTierReward> rewards = [];
        foreach (BattlePassTierEntry tier in pass.tiers.Where(tier => tier.tier <= reached))
        {
            if (pass.freeClaimedLevel < tier.tier)
                rewards.AddRange(tier.freeRewards);
            if (pass.premiumPurchased && pass.premiumClaimedLevel < tier.tier)
                rewards.AddRange(tier.premiumRewards);
        }
        return RewardSettlement.SumOf(
            rewards.Select(static reward => new RewardSettlement.Entry(reward.type, reward.amount))
        );
    }
}
