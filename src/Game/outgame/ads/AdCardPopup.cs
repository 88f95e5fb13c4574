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
    int _last = -1,
        _shownSeconds;
    double _end;
    bool _hasReward,
        _isOver,
        _vanishes;

    /// <summary>Until it is gone.</summary>
    public bool IsShown => _viewer is not null;

    /// <param name="vanishes">It doesn't tell that it has closed.</param>
    public void Show(IAdViewer viewer, bool hasReward, bool vanishes)
    {
        _viewer = viewer;
        _hasReward = hasReward;
        _isOver = false;
        _vanishes = vanishes;
        _end = 0;
        _shownSeconds = -1;
        _shown?.Destroy();
        // Never the same one twice in a row.
        _last =
            _last < 0
                ? Game.Of<IChance>().Next(0, cards.Length)
                : (_last + Game.Of<IChance>().Next(1, cards.Length)) % cards.Length;
        _shown = cards[_last].Copy(card.Object);
        (waiting.Object.IsOn, earned.Object.IsOn, leave.Object.IsOn, leaveInfo.Object.IsOn) = (
            true,
            false,
            true,
            hasReward
        );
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
        if (_end == 0)
        {
            _end = Clock.RealTime + seconds;
            viewer.Opened();
        }
        if (_isOver)
            return;
        float part = Math.Clamp((float)(_end - Clock.RealTime) / seconds, 0, 1);
        gauge.filled = 1 - part;
        int shown = (int)MathF.Ceiling(part * seconds);
        if (shown != _shownSeconds)
            left.Show("ad.seconds", _shownSeconds = shown);
        if (!Clock.IsRealOver(_end))
            return;
        _isOver = true;
        (waiting.Object.IsOn, earned.Object.IsOn, leave.Object.IsOn, leaveInfo.Object.IsOn) = (
            false,
            true,
            false,
            false
        );
        Sfx.PlayUI(SfxId.UI_EquipGacha_ResultButtonsAppear);
        if (_hasReward)
            viewer.Rewarded();
    }

    /// <summary>However it was closed.</summary>
    protected override void Disabled()
    {
        base.Disabled();
        (IAdViewer? viewer, _viewer) = (_viewer, null);
        // What follows may open the next popup, which must not happen while this one goes.
        if (viewer is not null && !_vanishes)
            AdsManager.Instance.After(0, viewer.Closed);
    }
}
