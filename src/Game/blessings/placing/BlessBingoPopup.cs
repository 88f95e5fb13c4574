using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Where a new blessing is laid on the board. Only an answer closes it: whoever gives the blessing would lose it
/// otherwise.
/// </summary>
public sealed class BlessBingoPopup : PopupUI
{
    const float RiseFrom = -70,
        NearerSeconds = 0.25f,
        Nearer = 1.04f,
        DimAlpha = 0.62f,
        DimSeconds = 0.12f,
        BlazeAlpha = 0.38f,
        ReadingSeconds = 2;

    public required BingoBoardView BoardView_4X4,
        BoardView_3X3;
    public required BingoSlotUI SourceBlessSlot,
        RemoveSlot;
    public required Button ConfirmButton;

    /// <summary>The board and what lies around it.</summary>
    public required Box near;
    public required Group rest;
    public required HeroInSight hero;

    /// <summary>Words on the frame of the board, and on a plate of their own.</summary>
    public required Text help,
        about;
    public required Box plate;

    /// <summary>Says what the keys do, for players who use them.</summary>
    public required Text keys;

    /// <summary>Says to somebody new why there are curses before he has done anything.</summary>
    public required Box curses;

    /// <summary>In the same place: which signs the eye goes with.</summary>
    public required Box eye;

    /// <summary>Rises from the circle on which a blessing waits.</summary>
    public required Box beam;

    /// <summary>The light that a burning line throws on everything around.</summary>
    public required Shown blaze;

    string? _toldKeys;

    BlessBingoPopupController Controller => Object.Need<BlessBingoPopupController>();

    /// <summary>The one of the run's size; the other one is hidden.</summary>
    public BingoBoardView CurrentBoard => BingoBoardView.Choose(BoardView_3X3, BoardView_4X4);

    /// <summary>The blessing that waits to be carried.</summary>
    public override Touchable? FirstForKeys => SourceBlessSlot.GetCurrentBless() is null ? null : SourceBlessSlot;

    /// <summary>
    /// Whoever is taught first reads about the blessing, and may still press on from the words before. Words over the
    /// board have a time of their own.
    /// </summary>
    public override float SecondsUntilRead =>
        TutorialManager.Instance is { Blessings.Slot: not null, IsInProgress: false }
            ? ReadingSeconds
            : base.SecondsUntilRead;

    /// <summary>
    /// Keys bring the new blessing to the slot that is free for it; only to the left lies the slot that leaves it
    /// behind.
    /// </summary>
    public override Touchable? FirstPlaceForKeys(Touchable lifted, Vector2 way) =>
        lifted != SourceBlessSlot || way.X < 0 ? null : Controller.Offered;

    /// <summary>
    /// As long as a slot is free the new one pushes none out, and isn't left behind, by a single press.
    /// </summary>
    public override bool IsDoubtfulForKeys(Touchable lifted, Touchable place)
    {
        if (lifted != SourceBlessSlot || Controller.Offered is null)
            return false;
        bool isTaken = place is BingoSlotUI slot && slot != lifted && slot.GetCurrentBless() is not null;
        return isTaken || place == RemoveSlot;
    }

    public override void InitializeIfNeeded()
    {
        base.InitializeIfNeeded();
        pausesTime = true;
    }

    public override void GoBack() { }

    /// <summary>
    /// Says what the blessing is that is still to be laid. Afterwards there is place for the rule of the board.
    /// </summary>
    /// <param name="isFed">A curse would get one of the blessings.</param>
    /// <param name="isLifted">A potion lies on a curse.</param>
    public void Explain(BlessInstance? waiting, bool isFed, bool isLifted)
    {
        Bless? known = waiting is { HiddenUntilPlacement: false, BaseData: var one } ? one : null;
        plate.Object.IsOn = known is not null;
        if (isFed)
            help.Show("lesson.curse");
        else if (known is null)
            help.Show(isLifted ? "board.lifted" : "board.help");
        else
            help.WriteBy(() => $"<style=highlight>{Plain(known.localizedName)}</style>");
        about.WriteBy(() => Plain(known?.localizedDescription));

        static string Plain(TextRecord? text) =>
            text is null ? "" : BlessingInfoVisController.StripRichText(Game.Of<Texts>().Of(text)).Replace('\n', ' ');
    }

    /// <summary>Says what the keys do, but not before they do it: a lesson over the board takes them first.</summary>
    public void ShowKeys(bool isLaid)
    {
        keys.Object.IsOn =
            Game.Own<LastHand>().Now == Hand.Keys
            && !TutorialManager.Instance.IsInProgress
            && !ButtonsForKeys.IsScreenTooNew;
        string told = BoardKeys.Tell(isLaid);
        if (_toldKeys == told)
            return;
        _toldKeys = told;
        keys.Show(told);
    }

    /// <summary>All but these slots step back, and the board comes nearer.</summary>
    public void HoldBreath(ICollection<int> burning, Color color)
    {
        beam.Object.IsOn = false;
        (blaze.tint, blaze.Object.IsOn) = (color.WithAlpha(0), true);
        Game.Tweens.ValueTo(
            blaze,
            () => blaze.tint.A,
            alpha => blaze.tint = color.WithAlpha(alpha),
            BlazeAlpha,
            DimSeconds
        );
        Vector2 middle =
            burning.Aggregate(Vector2.Zero, (sum, slot) => sum + CurrentBoard.slots[slot].Object.Position)
            / burning.Count;
        blaze.Object.Need<Box>().Shift = middle - new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;
        near.Object.ScaleTo(Nearer, NearerSeconds).With(Ease.OutCubic);
        FadeOthers(burning, DimAlpha);
        hero.Cheer();
    }

    public void BreatheOut()
    {
        // It may still be coming nearer.
        Game.Tweens.Kill(near.Object);
        near.Object.LocalScale = Vector2.One;
        (beam.Object.IsOn, blaze.Object.IsOn) = (true, false);
        FadeOthers([], 1);
    }

    protected override IEnumerator PlayOpenAnimation()
    {
        Game.Tweens.Run(near, contentFadeInDuration, part => near.Shift = new(0, RiseFrom * (1 - part)))
            .With(Ease.OutCubic);
        return base.PlayOpenAnimation();
    }

    protected override void Disabled()
    {
        base.Disabled();
        Controller.WasSwitchedOff();
    }

    void FadeOthers(ICollection<int> burning, float alpha)
    {
        Fade(rest);
        // The hidden board too: it may have been hidden while it was dim.
        foreach (BingoBoardView board in new[] { BoardView_3X3, BoardView_4X4 })
            for (int slot = 0; slot < board.slots.Length; slot++)
                if (!burning.Contains(slot))
                    Fade(board.slots[slot].Object.Need<Group>());

        void Fade(Group group)
        {
            Game.Tweens.Kill(group);
            Game.Tweens.ValueTo(group, () => group.alpha, value => group.alpha = value, alpha, DimSeconds);
        }
    }
}
