/*
 * Draws one tier's rewards as an item with its amount and a profile frame, each with its own
 * button. Show may be called again and again; it stores the item, the frame id and the season in
 * fields. The click handlers are attached in Created and read those fields at the tap, so they
 * tell about the rewards shown last.
 */
using Engine;

/// <summary>The rewards for one tier of ranks at the end of the season. A tap on one tells what it is.</summary>
public sealed class RaidTierRow : Component
{
    public required BorderBlockadeRewardTier tier;
    public required Text nameText,
        amountText;
    public required Image icon;
    public required Button button,
        frame;
    public required UserProfileImageView look;

    /// <summary>Tells what a frame is for.</summary>
    public required ItemUse frameUse;

    Item? _item;
    string _frameId = "";
    int _season;

    /// <summary>
    /// A format text into which the season's number is put at the tap. Tiers other than Karma and
    /// Oblivion share the name for ranks.
    /// </summary>
    string FrameName =>
        tier switch
        {
            BorderBlockadeRewardTier.Karma => "UI_Frame_BoundaryBlockade_Karma_Name",
            BorderBlockadeRewardTier.Oblivion => "UI_Frame_BoundaryBlockade_Oblivion_Name",
            _ => "UI_Frame_BoundaryBlockade_Rank_Name",
        };

    public void Show(IReadOnlyList<BorderBlockadeRewardPreview> rewards, int season, (int First, int Last) places)
    {
        nameText.WriteBy(() =>
            Game.Of<Texts>()
                .Format("raid.tier_places", Game.Of<Texts>().Get($"raid.tier_{tier}"), places.First, places.Last)
        );
        BorderBlockadeRewardPreview? thing = rewards.FirstOrDefault(static reward => reward.item is not null);
        // An empty list hides the row, but the lines below still run and clear the item and frame
        // of the previous call.
        Object.IsOn = rewards.Count > 0;
        _item = thing?.item;
        icon.picture = _item?.itemIcon;
        amountText.Value = "x" + ResultNumbers.Grouped(thing?.amount ?? 0);
        button.Object.IsOn = thing is not null;
        _season = season;
        // Searched apart from the item, so the two may come from different rewards: with a coin
        // first and a frame second, the row shows both. Without a frame the id is empty.
        _frameId = rewards.FirstOrDefault(static reward => reward.profileFrameId.Length > 0)?.profileFrameId ?? "";
        // The frame can only be tapped if the registry has a picture for its id.
        frame.Object.IsOn = ProfileFrameRegistry.TryGetSprite(_frameId, out _);
        // The profile picture is shown as an empty frame.
        look.avatarImage.Object.IsOn = false;
        look.ShowFrame(_frameId);
    }

    protected override void Created()
    {
        button.Clicked += () => PopupCanvasManager.Instance.OpenItemSubPopup(_item, button.Object.Get<Box>());
        frame.Clicked += () =>
            PopupCanvasManager.Instance.OpenItemSubPopup(
                Game.Of<Texts>().Format(FrameName, _season),
                ProfileFrameRegistry.GetUnlockConditionText(_frameId),
                look.frameImage.picture,
                frame.Object.Get<Box>(),
                frameUse
            );
    }
}
