using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>The lantern of one day. Its gift lies in it until it is taken; from then on it burns.</summary>
public sealed class DailyGiftSlot : Component
{
    const float RestSeconds = 1,
        HopHeight = 36,
        PopScale = 1.18f,
        PopSeconds = 0.25f;

    public required Image itemIcon,
        lantern;
    public required Text amountText,
        dayText;
    public required Button claimButton;

    /// <summary>Lies over the lantern until its day has come, and tells what the gift is for.</summary>
    public required Button about;
    public required SceneObject completeObject,
        rewardGetAnimObject,
        light;
    public required Picture burning,
        waiting,
        later;

    public ItemIDType rewardItemType = ItemIDType.StarGem;
    public int rewardAmount = 10;
    public float animationDuration = 0.5f;

    /// <summary>Seconds from the tap until the lantern burns.</summary>
    public float completeRevealDelay = 0.5f;

    DailyGiftPopupController? _controller;
    Routine? _animation;
    int _slotIndex;
    bool _isClaimed,
        _deliveredToMail;

    /// <summary>The gift was just taken, and its board is about to close.</summary>
    public bool IsInMotion => _animation is { HasEnded: false };

    public Item? Reward => DataManager.Instance.ItemDB.GetItemByID((int)rewardItemType);

    /// <param name="slotIndex">From 0.</param>
    public void Setup(DailyGiftPopupController? controller, int slotIndex)
    {
        _controller = controller;
        _slotIndex = slotIndex;
        dayText.Value = $"{slotIndex + 1}";
        SetClaimable(false);
    }

    /// <summary>Shows the first thing that the day brings.</summary>
    public void RefreshRewardDisplay(IReadOnlyDictionary<string, int> rewards)
    {
        foreach ((string type, int amount) in rewards)
            if (amount > 0 && MailService.ToCanonicalRewardType(type) is { Length: > 0 } canonical)
            {
                rewardItemType = ItemManager.CanonicalToItemIDType(canonical);
                rewardAmount = amount;
                break;
            }
        if (Reward is { } item)
            itemIcon.picture = item.itemIcon;
        amountText.Value = AnimatedCurrencyDisplay.FormatCount(rewardAmount);
    }

    public bool IsClaimed() => _isClaimed;

    /// <summary>Shows the day as the server counts it.</summary>
    public void Refresh(DailyService.DailyGiftStatus status)
    {
        // A lantern in motion burns by itself, in its own time.
        if (IsInMotion)
            return;
        if (status.claimedIndices.Contains(_slotIndex))
            SetCompleted();
        else
            SetClaimable(_slotIndex == status.currentDay && status.HasGift);
    }

    public void SetClaimable(bool isClaimable)
    {
        _isClaimed = false;
        claimButton.isPressable = isClaimable;
        about.Object.IsOn = !isClaimable;
        Show(isBurning: false);
        SetRewardGetAnimIdleVisible(isClaimable);
    }

    /// <summary>Shows the gift as taken. The lantern burns a moment later.</summary>
    public void SetClaimedImmediately()
    {
        _isClaimed = true;
        claimButton.isPressable = about.Object.IsOn = false;
    }

    public void SetCompleted()
    {
        SetRewardGetAnimIdleVisible(false);
        SetClaimedImmediately();
        ShowCompleteObject();
    }

    public void ShowCompleteObject() => Show(isBurning: true);

    /// <summary>Shines while there is something to take. Whatever moves here stops.</summary>
    public void SetRewardGetAnimIdleVisible(bool visible)
    {
        StopAnimation();
        rewardGetAnimObject.IsOn = visible;
        if (!_isClaimed)
            lantern.picture = visible ? waiting : later;
    }

    public void PlayRewardAnimation()
    {
        StopAnimation();
        _animation = Run(PlayRewardAnimationCoroutine());
    }

    /// <summary>
    /// If set, no reward is shown: it lies in the mailbox, or the server hasn't said yet that it was paid.
    /// </summary>
    public void SetDeliveredToMail(bool value) => _deliveredToMail = value;

    protected override void Created()
    {
        claimButton.Authored += () => _controller?.OnSlotClicked(_slotIndex);
        about.Clicked += () => PopupCanvasManager.Instance.OpenItemSubPopup(Reward, Object.Get<Box>());
    }

    protected override void Disabled() => StopAnimation();

    IEnumerator PlayRewardAnimationCoroutine()
    {
        float reveal = Math.Clamp(completeRevealDelay, 0, animationDuration);
        rewardGetAnimObject.IsOn = true;
        Sfx.PlayUI(SfxId.UI_Equipment_Equip);
        double start = Clock.RealTime;
        while (!Clock.IsRealOver(start + reveal))
        {
            // The gift flies out of the lantern, and grows on its way.
            float part = (float)((Clock.RealTime - start) / reveal);
            itemIcon.Object.Need<Box>().Shift = new(0, HopHeight * part * (2 - part));
            itemIcon.Object.LocalScale = new(1 + part);
            itemIcon.tint = Color.White.WithAlpha(1 - part * part);
            yield return null;
        }
        ShowCompleteObject();
        completeObject.LocalScale = new(PopScale);
        completeObject.ScaleTo(1, PopSeconds).With(Ease.OutBack).InRealTime();
        yield return Wait.RealSeconds(animationDuration - reveal);
        rewardGetAnimObject.IsOn = false;
        yield return Wait.RealSeconds(RestSeconds);
        _animation = null;
        OpenRewardAndClosePopup();
    }

    void OpenRewardAndClosePopup()
    {
        DailyGiftPopupController board = _controller!; // Only a board lets its lanterns burn.
        board.Popup.Close();
        board.ShowReward(this, _deliveredToMail);
    }

    void StopAnimation()
    {
        _animation?.Stop();
        _animation = null;
        itemIcon.Object.Need<Box>().Shift = Vector2.Zero;
        itemIcon.Object.LocalScale = Vector2.One;
        itemIcon.tint = Color.White;
    }

    void Show(bool isBurning)
    {
        completeObject.IsOn = light.IsOn = isBurning;
        itemIcon.Object.IsOn = amountText.Object.IsOn = !isBurning;
        if (isBurning)
            lantern.picture = burning;
    }
}
