using Audio.SFX;
using Engine;

namespace OutGame.Ads;

/// <summary>
/// A picture card with something worth knowing. Whoever looks at it for some seconds has earned what was promised; who
/// leaves sooner has not.
/// </summary>
public sealed class AdCardPopup : PopupUI
{
    public required Template[] cards;
    public required Box card,
        waiting,
        earned;
    public required Image gauge;
    public required Text left,
        leaveInfo,
        takeLabel;
    public required Button leave,
        take;
    public float seconds = 5;

    SceneObject? _shown;
    IAdViewer? _viewer;
    int? _last,
        _shownSeconds;

    /// <summary>When the card has been seen long enough. Its time begins once the popup is fully open.</summary>
    double? _end;
    bool _hasReward,
        _isOver,
        _vanishes;

    /// <summary>True until the card is gone.</summary>
    public bool IsShown => _viewer is not null;

    /// <param name="vanishes">The card doesn't tell that it has closed.</param>
    public void Show(IAdViewer viewer, bool hasReward, bool vanishes)
    {
        _viewer = viewer;
        _hasReward = hasReward;
        _isOver = false;
        _vanishes = vanishes;
        _end = null;
        _shownSeconds = null;
        _shown?.Destroy();
        _shown = NextCard().Copy(card.Object);
        waiting.Object.IsOn = leave.Object.IsOn = true;
        earned.Object.IsOn = false;
        leaveInfo.Object.IsOn = hasReward;
        takeLabel.Show(hasReward ? "ad.take" : "ad.go_on");
        Open();
    }

    public override void GoBack() => Close();

    protected override void Created()
    {
        base.Created();
        leave.Authored += Close;
        take.Authored += Close;
    }

    protected override void Update()
    {
        if (_viewer is not { } viewer || !IsOpen)
            return;
        if (_end is not { } end)
        {
            _end = end = Clock.RealTime + seconds;
            viewer.Opened();
        }
        if (_isOver)
            return;
        float part = Math.Clamp((float)(end - Clock.RealTime) / seconds, 0, 1);
        gauge.filled = 1 - part;
        int shown = (int)MathF.Ceiling(part * seconds);
        if (shown != _shownSeconds)
        {
            _shownSeconds = shown;
            left.Show("ad.seconds", shown);
        }
        if (!Clock.IsRealOver(end))
            return;
        _isOver = true;
        waiting.Object.IsOn = leave.Object.IsOn = leaveInfo.Object.IsOn = false;
        earned.Object.IsOn = true;
        Sfx.PlayUI(SfxId.UI_EquipGacha_ResultButtonsAppear);
        if (_hasReward)
            viewer.Rewarded();
    }

    /// <summary>The viewer hears of the end however the card was closed.</summary>
    protected override void Disabled()
    {
        base.Disabled();
        IAdViewer? viewer = _viewer;
        _viewer = null;
        // What follows may open the next popup, which must not happen while this one goes.
        if (viewer is not null && !_vanishes)
            AdsManager.Instance.After(0, viewer.Closed);
    }

    /// <summary>Never the same one twice in a row.</summary>
    Template NextCard()
    {
        IChance chance = Game.Of<IChance>();
        int next = _last is { } last
            ? (last + chance.Next(1, cards.Length)) % cards.Length
            : chance.Next(0, cards.Length);
        _last = next;
        return cards[next];
    }
}
