using System.Numerics;
using Engine;

/// <summary>
/// The screen on which the player places a new blessing on the board. It closes only when he has decided: otherwise the
/// blessing would be lost.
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

    /// <summary>The light behind the hero when he cheers.</summary>
    public required Template glory;

    /// <summary>A text on the frame of the board, and one on a panel of its own.</summary>
    public required Text help,
        about;
    public required Box plate;

    /// <summary>Says what the keys do, for players who use them.</summary>
    public required Text keys;

    /// <summary>Explains to a new player why there are curses before he has done anything.</summary>
    public required Box curses;

    /// <summary>Shown in the same place: explains the eye, the sign of Oblivion blessings.</summary>
    public required Box eye;

    /// <summary>
    /// Shown there, too, with the first blessing of a board: tells what signs are for, since the same blessing comes
    /// with another one next time.
    /// </summary>
    public required Box signs;

    /// <summary>Shown there, too: tells that the blessings on the board can be moved as well as the new one.</summary>
    public required Box others;

    /// <summary>
    /// Shown there, too: tells why a blessing that was laid in the camp has to be laid again. The stage has a board of
    /// another size.
    /// </summary>
    public required Text anew;

    /// <summary>A beam of light above the circle on which a blessing waits.</summary>
    public required Box beam;

    /// <summary>The light that a new line throws on everything around.</summary>
    public required Shown blaze;

    string? _toldKeys;

    BlessBingoPopupController Controller => Object.Need<BlessBingoPopupController>();

    /// <summary>The board view that has the size of the run's board; the other one is hidden.</summary>
    public BingoBoardView CurrentBoard => BingoBoardView.Choose(BoardView_3X3, BoardView_4X4);

    /// <summary>The blessing that waits to be placed.</summary>
    public override Touchable? FirstForKeys => SourceBlessSlot.GetCurrentBless() is null ? null : SourceBlessSlot;

    /// <summary>
    /// During the lesson the player first reads about the blessing, and may still be pressing keys from the words
    /// before. Other texts over the board have a time of their own.
    /// </summary>
    public override float SecondsUntilRead =>
        TutorialManager.Instance is { Blessings.Slot: not null, IsInProgress: false }
            ? ReadingSeconds
            : base.SecondsUntilRead;

    /// <summary>
    /// Keys move the new blessing to the nearest slot that is suggested for it. Only the key for the left leads to the
    /// slot that leaves it behind.
    /// </summary>
    public override Touchable? FirstPlaceForKeys(Touchable lifted, Vector2 way)
    {
        if (lifted != SourceBlessSlot || way.X < 0)
            return null;
        Vector2 from = PlaceOf(SourceBlessSlot);
        // The next row comes first, and in it the slot right above.
        return Controller.Offered.MinBy(slot =>
        {
            Vector2 gap = Vector2.Abs(PlaceOf(slot) - from);
            return (MathF.Round(gap.Y), gap.X);
        });

        static Vector2 PlaceOf(Component element) => element.Object.Need<Box>().AreaOnCanvas.Middle;
    }

    /// <summary>
    /// As long as a slot is free, a single key press must not leave the new blessing behind. Over a curse or another
    /// blessing it only lies, until it is confirmed.
    /// </summary>
    public override bool IsDoubtfulForKeys(Touchable lifted, Touchable place) =>
        lifted == SourceBlessSlot && place == RemoveSlot && Controller.Offered.Any();

    public override void InitializeIfNeeded()
    {
        base.InitializeIfNeeded();
        pausesTime = true;
    }

    /// <summary>
    /// Leads keys from any slot to the button that ends the placement. During a lesson over the board, they belong to
    /// the lesson.
    /// </summary>
    public override void GoBack()
    {
        if (TutorialManager.Instance.IsInProgress)
            return;
        if (!ConfirmButton.isPressable)
        {
            Controller.SayWhatIsMissing();
            return;
        }
        KeyCursor.Instance.Offer(ConfirmButton);
        // The frame may lie there already.
        Nod();
    }

    /// <summary>
    /// Describes the blessing that is still to be placed. After that there is room for the rule of the board, and for
    /// what its lines will bring.
    /// </summary>
    /// <param name="isFed">A blessing lies on a curse, and would be destroyed.</param>
    /// <param name="isLifted">A potion lies on a curse, and would lift it.</param>
    /// <param name="promise">Writes what the lines will bring.</param>
    public void Explain(BlessInstance? waiting, bool isFed, bool isLifted, Func<string> promise)
    {
        BlessInstance? known = waiting is { HiddenUntilPlacement: false } ? waiting : null;
        if (isFed)
            help.Show("lesson.curse");
        else if (known is null)
            help.Show(isLifted ? "board.lifted" : "board.help");
        else
            help.WriteBy(() =>
                $"<style=highlight>{Plain(known.BaseData.localizedName)}</style>"
                + (BlessingWords.SignOf(known) is { Length: > 0 } sign ? $" · {sign}" : "")
            );
        if (waiting is null)
            about.WriteBy(promise);
        else
            about.WriteBy(() => known is null ? "" : BlessingWords.Of(known).Replace('\n', ' '));
        plate.Object.IsOn = about.Value.Length > 0;

        static string Plain(TextRecord text) =>
            BlessingInfoVisController.StripRichText(Game.Of<Texts>().Of(text)).Replace('\n', ' ');
    }

    /// <summary>
    /// Shows what the keys do, but only once they do it: the player's hands must rest first, and during a lesson over
    /// the board, they belong to the lesson.
    /// </summary>
    public void ShowKeys(bool isLaid)
    {
        keys.Object.IsOn =
            Game.Own<LastHand>().Now == Hand.Keys
            && Stage == PopupStage.Open
            && !TutorialManager.Instance.IsInProgress
            && !IsUnread;
        string told = BoardKeys.Tell(isLaid);
        if (_toldKeys == told)
            return;
        _toldKeys = told;
        keys.Show(told);
    }

    /// <summary>Dims everything but these slots, and enlarges the board a little, to celebrate new lines.</summary>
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
        blaze.Object.Need<Box>().Shift = middle - CanvasFit.Middle;
        near.Object.ScaleTo(Nearer, NearerSeconds).With(Ease.OutCubic);
        FadeOthers(burning, DimAlpha);
        hero.Cheer(glory);
    }

    public void BreatheOut()
    {
        // The board may still be growing.
        Game.Tweens.Kill(near.Object);
        near.Object.LocalScale = Vector2.One;
        (beam.Object.IsOn, blaze.Object.IsOn) = (true, false);
        FadeOthers([], 1);
    }

    protected override void Shown() =>
        Game
            .Tweens.Run(near, contentFadeInDuration, part => near.Shift = new(0, RiseFrom * (1 - part)))
            .With(Ease.OutCubic);

    protected override void Disabled()
    {
        base.Disabled();
        Controller.WasSwitchedOff();
    }

    void FadeOthers(ICollection<int> burning, float alpha)
    {
        Fade(rest);
        // The hidden board, too: it may have been dimmed before it was hidden.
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
