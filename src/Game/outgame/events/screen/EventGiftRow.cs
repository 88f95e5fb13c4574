using Engine;

/// <summary>A gift on the page of an event, which a tap brings: `event-gift.xml`.</summary>
public sealed class EventGiftRow : Component
{
    /// <summary>
    /// Which gift of the event it is, by <see cref="EventRewardKind"/>. The shells have only one, and leave it out.
    /// </summary>
    public string kind = "";

    public required Image icon;
    public required Text amount,
        label;
    public required Button claim;
    public required Box badge,
        done;

    /// <param name="isEarned">Otherwise the button says that the player hasn't taken part yet.</param>
    public void Show(int count, bool isClaimable, bool isClaimed, bool isEarned = true)
    {
        amount.Value = count.ToString("N0", Texts.Writing);
        claim.Object.IsOn = !isClaimed;
        claim.isPressable = isClaimable;
        claim.Object.NeedInChildren<Text>().Show(isEarned ? "UI_Claim_Name" : "UI_NotParticipated");
        badge.Object.IsOn = isClaimable && !isClaimed;
        done.Object.IsOn = isClaimed;
    }
}
