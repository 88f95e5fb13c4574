using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// Draws a board of blessings. Its owner decides what it shows, and when new lines are celebrated with a burst of
/// light.
/// </summary>
public sealed class BingoBoardView : Component
{
    const int MostInARow = 4;
    const float BandAlpha = 0.69f;

    /// <summary>Row by row.</summary>
    public required BingoSlotUI[] slots;

    /// <summary>Holds one band for each line, named after it. A band lights up while its line is complete.</summary>
    public Box? bands;

    /// <summary>In front of the slots, where effects may reach over several; null for a board without any.</summary>
    public Box? front;

    HashSet<BingoLine> _celebrated = [];

    static BingoManager Board => BingoManager.Instance;

    /// <summary>The one of two boards that has the run's size.</summary>
    public static BingoBoardView Choose(BingoBoardView small, BingoBoardView large) =>
        Board.currentBingoSize == BingoSize.Size3x3 ? small : large;

    /// <summary>Shows the one that has the run's size, and hides the other.</summary>
    public static BingoBoardView ShowOne(BingoBoardView small, BingoBoardView large)
    {
        BingoBoardView shown = Choose(small, large);
        (small.Object.IsOn, large.Object.IsOn) = (shown == small, shown == large);
        return shown;
    }

    public BingoSlotUI? GetSlot(int index) => index >= 0 && index < slots.Length ? slots[index] : null;

    public void SetupSlots(
        SlotMode mode,
        Action<int, BlessInstance>? beginDragCallback = null,
        Action? endDragCallback = null,
        Action<int, bool>? placementCallback = null
    )
    {
        for (int i = 0; i < slots.Length; i++)
            slots[i].Setup(i, mode, placementCallback, beginDragCallback, endDragCallback);
    }

    public void SetSlotsInteractable(bool interactable)
    {
        foreach (BingoSlotUI slot in slots)
            slot.SetInteractable(interactable);
    }

    public void ShowCursedSlots(bool[] cursedStatus)
    {
        for (int i = 0; i < slots.Length && i < cursedStatus.Length; i++)
            slots[i].SetCursed(cursedStatus[i]);
    }

    /// <summary>Sets the lines that are known already, and so aren't celebrated.</summary>
    public void SetPreviousCompletedLines(IEnumerable<BingoLine> lines) => _celebrated = [.. lines];

    /// <param name="spawnEffects">Whether lines that are new to this view are celebrated.</param>
    public void UpdateBoard(BlessInstance?[,] boardState, bool spawnEffects)
    {
        BlessInstance?[,] visible = KarmaHiddenBlessingVisual.VisibleBoard(boardState);
        for (int i = 0; i < slots.Length; i++)
        {
            slots[i].SetBless(boardState.At(i));
            slots[i].SetUnusable(Board.IsSlotLocked(i));
        }
        List<BingoLine> lines = ShowLines(visible);
        if (!spawnEffects)
            return;
        List<BingoLine> fresh = lines.FindAll(line => !_celebrated.Contains(line));
        if (IsActive && fresh.Count > 0)
            Run(Co_Celebrate(fresh, (BlessInstance?[,])boardState.Clone()));
        _celebrated = [.. lines];
    }

    /// <summary>Shows a board that was saved earlier, whatever the present one looks like.</summary>
    public void UpdateBoardFromSnapshot(
        BlessInstance?[,]? boardState,
        int dimension,
        bool[]? cursedSlots,
        Color[]? frameColors,
        TagColorMapping? colorMapping
    )
    {
        if (boardState is null || dimension < 1)
            return;
        int side = Math.Min(dimension, MostInARow);
        for (int i = 0; i < slots.Length && i < side * side; i++)
        {
            slots[i]
                .SetBless(
                    boardState[i % side, i / side],
                    colorMapping,
                    i < frameColors?.Length ? frameColors[i] : null
                );
            slots[i].SetCursed(i < cursedSlots?.Length && cursedSlots[i]);
        }
    }

    /// <summary>Lets the blessings in complete lines pulse, except in lines that were there before.</summary>
    /// <param name="boardState">Null lets nothing pulse.</param>
    public void RefreshPendingNewBingoPulse(
        BlessInstance?[,]? boardState,
        IReadOnlyCollection<BingoLine> baselineCompletedLines
    )
    {
        var breathing = new HashSet<int>();
        if (boardState is not null)
            foreach (BingoLine line in Board.FindAllCompletedLines(KarmaHiddenBlessingVisual.VisibleBoard(boardState)))
                if (!baselineCompletedLines.Contains(line))
                    breathing.UnionWith(Board.GetSlotIndicesFromLine(line));
        for (int i = 0; i < slots.Length; i++)
            slots[i].SetSetImagePulse(breathing.Contains(i));
    }

    /// <summary>Lights up the complete lines of the given board, which needn't be the one that is shown.</summary>
    public List<BingoLine> ShowLines(BlessInstance?[,] boardState)
    {
        List<BingoLine> lines = Board.FindAllCompletedLines(boardState);
        for (int i = 0; i < slots.Length; i++)
            slots[i].SetFrameColor(Board.FrameColor(i, boardState, lines));
        if (bands is null)
            return lines;
        foreach (SceneObject band in bands.Object.Children)
        {
            BingoLine line = Enum.Parse<BingoLine>(band.Name);
            band.IsOn = lines.Contains(line);
            if (band.IsOn)
                band.Need<Image>().tint = Board
                    .colorMapping.GetColorByTag(BingoLines.CommonTags(line, boardState).First())
                    .WithAlpha(BandAlpha);
        }
        return lines;
    }

    /// <summary>
    /// Fills the pool with effects for new lines, one in each step: creating several at once would hold up the game.
    /// </summary>
    public void PrepareEffects() => Run(Co_PrepareEffects());

    public void BreakCurse(int slot)
    {
        slots[slot].SetCursed(false);
        PlayEffect(slot, UIEffectType.CurseBreak);
        Sfx.Play(SfxId.UI_Bingo_CurseBreak);
    }

    /// <summary>Effects end with their screen, or they would go on when it comes back.</summary>
    protected override void Disabled()
    {
        if (front is not null)
            Game.Pool.ReturnAllIn(front.Object);
    }

    IEnumerator Co_PrepareEffects()
    {
        for (int count = 1; count <= slots.Length / 2; count++)
            foreach (UIEffectType effect in Enum.GetValues<UIEffectType>())
            {
                if (Game.Of<IPoolCatalogs>().Find<Effect>((int)effect, EffectCategory.UI)?.PoolPrefab is { } template)
                    Game.Pool.Warm(template, count, ObjectPoolManager.Instance.effectParent);
                yield return null;
            }
    }

    /// <summary>
    /// Celebrates one line in each step: nobody sees the difference, and four at once would hold up the game.
    /// </summary>
    IEnumerator Co_Celebrate(List<BingoLine> lines, BlessInstance?[,] boardState)
    {
        foreach (BingoLine line in lines)
        {
            Celebrate(line, boardState);
            yield return null;
        }
    }

    /// <summary>Plays an effect over a slot, as large as the slot. It returns to the pool by itself.</summary>
    void PlayEffect(int slot, UIEffectType effect)
    {
        const float DrawnFor = 176;
        if (
            front is null
            || ObjectPoolManager.Instance.Get<Effect>((int)effect, front.Object, EffectCategory.UI) is not { } made
        )
            return;
        Box box = slots[slot].Object.Need<Box>();
        made.LocalScale = new(box.Size.X / DrawnFor);
        if (Matrix3x2.Invert(front.Object.ToWorld, out Matrix3x2 back))
            made.Need<Box>().Shift =
                Vector2.Transform(Vector2.Transform(box.Area.Middle, box.Object.ToWorld), back) - front.Area.Middle;
    }

    void Celebrate(BingoLine line, BlessInstance?[,] boardState)
    {
        // A curse may have changed the tags before this line had its turn.
        if (BingoLines.CommonTags(line, boardState) is not { Count: > 0 } tags)
            return;
        Sfx.Play(SfxId.UI_Bingo_Activate);
        UIEffectType effect = tags.First() switch
        {
            BlessTag.Time => UIEffectType.BingoTime,
            BlessTag.Chance => UIEffectType.BingoChance,
            BlessTag.Scale => UIEffectType.BingoScale,
            _ => UIEffectType.BingoPower,
        };
        foreach (int slot in BingoLines.SlotsOf(line, boardState.GetLength(0)))
            PlayEffect(slot, effect);
    }
}
