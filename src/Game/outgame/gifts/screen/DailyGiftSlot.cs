using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>The lantern of one day. It shows its gift until that is taken, and burns from then on.</summary>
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

    /// <summary>Lies over the lantern while its gift can't be taken. A press tells what the gift is for.</summary>
    public required Button about;
    public required SceneObject completeObject,
        rewardGetAnimObject,
        light;
    public required Picture burning,
        waiting,
        later;

    /// <summary>Stands for a gift that this release doesn't know.</summary>
    public required Picture unknown;

    public ItemIDType rewardItemType = ItemIDType.StarGem;
    public int rewardAmount = 10;
    public float animationDuration = 0.5f;

    /// <summary>Seconds from the tap until the lantern burns.</summary>
    public float completeRevealDelay = 0.5f;

    DailyGiftPopupController? _controller;
    Routine? _animation;
    int _slotIndex;
    bool _isClaimed;

    /// <summary>Whether the gift was just taken and the lantern is being lit, after which the board closes.</summary>
    public bool IsInMotion => _animation is not null;

    /// <summary>Its reward lies in the mailbox, so none is shown.</summary>
    public bool IsInMail { get; private set; }

    public Item? Reward => DataManager.Instance.ItemDB.GetItemByID((int)rewardItemType);

    /// <param name="controller">Told of a press; null for a lantern that can only be looked at.</param>
    /// <param name="slotIndex">The day, from 0.</param>
    public void Setup(DailyGiftPopupController? controller, int slotIndex)
    {
        _controller = controller;
        _slotIndex = slotIndex;
        dayText.Value = $"{slotIndex + 1}";
        IsInMail = false;
        SetClaimable(false);
    }

    /// <summary>Shows the first of the day's rewards.</summary>
    public void RefreshRewardDisplay(IReadOnlyDictionary<string, int> rewards)
    {
        (rewardItemType, rewardAmount) = (default, 0);
        foreach ((string type, int amount) in rewards)
            if (AccountItems.ItemOf(type) is { } item)
            {
                rewardItemType = item;
                rewardAmount = amount;
                break;
            }
        itemIcon.picture = Reward?.itemIcon ?? unknown;
        amountText.Value = rewardAmount == 0 ? "" : AnimatedCurrencyDisplay.FormatCount(rewardAmount);
    }

    public bool IsClaimed() => _isClaimed;

    /// <summary>Shows whether the gift was taken, can be taken or comes later.</summary>
    public void Refresh(DailyService.DailyGiftStatus status)
    {
        // Its animation shows the gift as taken by itself.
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

    /// <summary>Switches the shine around a gift that can be taken, and stops any other animation.</summary>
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

    /// <summary>For others who build on this game: whether to show no reward, since it lies in the mailbox.</summary>
    public void SetDeliveredToMail(bool value) => IsInMail = value;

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
