using System.Numerics;
using Engine;
using static PassService;

/// <summary>
/// One level of a pass with its rewards. A tap on any reward claims all that are ready in the whole pass.
/// </summary>
public sealed class PassRewardSlot : Component
{
    /// <summary>The size of a reward above its button.</summary>
    const float ClaimableScale = 0.76f,
        ClaimableRise = 30;

    public required Text tierLabel,
        xpRequiredText;
    public required Button normalClaim,
        passClaim;
    public required Box normalContainer,
        passContainer,
        normalCover,
        passCover,
        normalRays,
        passRays;
    public required Template rewardItemPrefab;

    readonly List<PassRewardItemSlot> _left = [],
        _right = [];

    /// <summary>The player has tapped one of the rewards.</summary>
    public Action Claimed { get; set; } = null!; // Set before anybody sees a row.

    /// <param name="reached">The highest level whose rewards may be taken.</param>
    public void Setup(BattlePassDetail pass, BattlePassTierEntry tier, int reached)
    {
        var kind = PassKind.Of(pass);
        tierLabel.Value = AnimatedCurrencyDisplay.FormatNumber(kind.SignOf(pass, tier.tier));
        bool isLocked = reached < tier.tier;
        // What the next level needs stands above the list already.
        xpRequiredText.Object.IsOn = kind.HasPoints && reached + 1 < tier.tier;
        if (xpRequiredText.Object.IsOn)
            xpRequiredText.Value =
                "<sprite=icons/pass-point> "
                + AnimatedCurrencyDisplay.FormatNumber(
                    kind.CountAt(pass, tier.tier) - kind.CountAt(pass, tier.tier - 1)
                );
        Fill(
            new(_left, normalContainer, normalCover, normalRays, normalClaim),
            tier.freeRewards,
            isLocked,
            pass.freeClaimedLevel >= tier.tier
        );
        Fill(
            new(_right, passContainer, passCover, passRays, passClaim),
            tier.premiumRewards,
            isLocked || !pass.premiumPurchased,
            pass.premiumClaimedLevel >= tier.tier
        );
    }

    protected override void Created()
    {
        normalClaim.Authored += () => Claimed();
        passClaim.Authored += () => Claimed();
    }

    /// <summary>A row serves for many levels, so its slots are kept and filled anew.</summary>
    void Fill(Side side, List<BattlePassTierReward> rewards, bool isLocked, bool isClaimed)
    {
        List<PassRewardItemSlot> slots = side.Slots;
        Box container = side.Container;
        bool canClaim = !isLocked && !isClaimed;
        side.Cover.Object.IsOn = !canClaim;
        side.Rays.Object.IsOn = canClaim;
        side.Claim.Object.IsOn = canClaim && rewards.Count > 0;
        container.Object.LocalScale = new(canClaim ? ClaimableScale : 1);
        container.Shift = new(0, canClaim ? ClaimableRise : 0);
        while (slots.Count < rewards.Count)
            slots.Add(rewardItemPrefab.Copy(container.Object).Need<PassRewardItemSlot>());
        for (int i = 0; i < slots.Count; i++)
        {
            SceneObject slot = slots[i].Object;
            slot.IsOn = i < rewards.Count;
            if (!slot.IsOn)
                continue;
            slot.LocalScale = new(1f / rewards.Count);
            slot.Need<Box>().at = new(
                new(0.5f, 0.5f),
                new Vector2((i - (rewards.Count - 1) / 2f) * container.size.X / rewards.Count, 0)
            );
            slots[i].Setup(rewards[i], isLocked, canClaim, isClaimed);
        }
    }

    /// <summary>One side of the level: the rewards that everybody gets, or those that the pass adds.</summary>
    readonly record struct Side(List<PassRewardItemSlot> Slots, Box Container, Box Cover, Box Rays, Button Claim);
}
