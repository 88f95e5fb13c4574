using Audio.SFX;
using Engine;

namespace OutGame.Ads;

/// <summary>
/// A card with a picture and a piece of advice. A player who looks at it for some seconds has earned what was promised;
/// one who closes it sooner has not.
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
    int? _last;
    Showing? _current;

    /// <summary>True until the card is gone.</summary>
    public bool IsShown => _current is not null;

    /// <param name="vanishes">The viewer isn't told that the card has closed, to try out what happens then.</param>
    public void Show(IAdViewer viewer, bool hasReward, bool vanishes) =>
        OpenWith(() =>
        {
            _current = new(viewer, hasReward, vanishes);
            _shown?.Destroy();
            _shown = NextCard().Copy(card.Object);
            waiting.Object.IsOn = leave.Object.IsOn = true;
            earned.Object.IsOn = false;
            leaveInfo.Object.IsOn = hasReward;
            takeLabel.Show(hasReward ? "ad.take" : "ad.go_on");
        });

    public override void GoBack() => Close();

    protected override void Created()
    {
        base.Created();
        leave.Authored += Close;
        take.Authored += Close;
    }

    protected override void Update()
    {
        if (_current is not { } showing || !IsOpen)
            return;
        if (showing.Ends is not { } end)
        {
            showing.Ends = end = Clock.RealTime + seconds;
            showing.Viewer.Opened();
        }
        if (showing.IsOver)
            return;
        float part = (float)(end - Clock.RealTime) / seconds;
        gauge.filled = 1 - part;
        int secondsLeft = (int)MathF.Ceiling(part * seconds);
        if (secondsLeft != showing.SecondsLeft)
        {
            showing.SecondsLeft = secondsLeft;
            left.Show("ad.seconds", secondsLeft);
        }
        if (!Clock.IsRealOver(end))
            return;
        showing.IsOver = true;
        waiting.Object.IsOn = leave.Object.IsOn = leaveInfo.Object.IsOn = false;
        earned.Object.IsOn = true;
        Sfx.PlayUI(SfxId.UI_EquipGacha_ResultButtonsAppear);
        if (showing.HasReward)
            showing.Viewer.Rewarded();
    }

    /// <summary>However the card was closed, it comes here, and the viewer is told.</summary>
    protected override void Disabled()
    {
        base.Disabled();
        Showing? ended = _current;
        _current = null;
        // The viewer may open the next popup, which must wait until this one has closed.
        if (ended is { Vanishes: false })
            AdsManager.Instance.After(0, ended.Viewer.Closed);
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

    /// <summary>One card, from its appearing until it has closed.</summary>
    sealed class Showing(IAdViewer viewer, bool hasReward, bool vanishes)
    {
        public IAdViewer Viewer => viewer;
        public bool HasReward => hasReward;
        public bool Vanishes => vanishes;

        /// <summary>When the player will have seen the card for long enough; null until the popup opens.</summary>
        public double? Ends { get; set; }

        /// <summary>The number that stands on the card.</summary>
        public int? SecondsLeft { get; set; }

        /// <summary>The player has seen the card for long enough.</summary>
        public bool IsOver { get; set; }
    }
}
