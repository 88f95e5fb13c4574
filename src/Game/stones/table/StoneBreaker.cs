/*
 * Runs two ways of breaking stones up, both through the same busy flag. A single stone goes
 * through Ask, which may open a question, to Break: the stone is given up before the server
 * answers, and is restored if the answer is negative. Many go through AskForMany to BreakMany,
 * which reads the ticked rarities and clears the selection only after the server has agreed. In
 * both, a negative number means failure, and any other is the count of shards to show as a reward.
 */
using Audio.SFX;
using Engine;

/// <summary>
/// Breaks stones up at the table, and asks first when they are precious. Meanwhile the table's buttons are locked, so
/// there is never more than one request.
/// </summary>
/// <param name="select">Called with a stone that came back, and with null once many are gone.</param>
/// <param name="changed">Called when <see cref="IsBusy"/> changes.</param>
sealed class StoneBreaker(ToolSparks shards, Action<StoneInstance?> select, Action changed)
{
    const float SlowSeconds = 0.2f;
    const string Failed = "stone_disassemble_failed",
        NothingTicked = "stone_batch_no_rarity";

    static StoneManager Stones => StoneManager.Instance;

    public bool IsBusy { get; private set; }

    /// <param name="stone">Neither set nor protected.</param>
    public void Ask(StoneInstance stone)
    {
        // The identifier is kept instead of the stone, since a list from the server may replace
        // the object while the question is open.
        string id = stone.InstanceID;
        if (!StoneUI.RequiresDisassembleConfirmation(stone.CurrentRarity))
        {
            Break(id).Watch("breaking a stone up");
            return;
        }
        int shardCount = Game.Of<Content>().Get<StoneBag>(StoneBag.ResourceName).ShardsOf(stone.CurrentRarity);
        var question = Popups.Get<StoneDisassembleConfirmPopup>();
        question.SetDescription(() =>
            Game.Of<Texts>()
                .Format(
                    "stone.break_question",
                    StoneWords.Of(stone.Data),
                    AnimatedCurrencyDisplay.FormatNumber(shardCount)
                )
        );
        question.Open(() => Break(id).Watch("breaking a stone up"), null);
    }

    public void AskForMany() =>
        Popups.Get<StoneAllDecompositionConfirmPopupUI>().OpenSelection(() => BreakMany().Watch("breaking stones up"));

    async Task Break(string id)
    {
        SetBusy(true);
        try
        {
            // The snapshot taken here is what a failed request is restored from, so this has to
            // come before the request.
            if (!Stones.TryBeginOptimisticDisassemble(id, out OptimisticDisassembleSnapshot? snapshot))
            {
                SystemMessages.Refuse(Failed);
                return;
            }
            Sfx.Play(SfxId.World_Pot_Break);
            shards.Fly();
            int granted = await Stones.DisassembleAsync(id);
            if (granted >= 0)
                Give(granted);
            else if (Stones.RestoreOptimisticDisassemble(snapshot))
            {
                // Looked up again by its identifier, so the selection gets the instance that the
                // inventory holds now.
                Stones.TryGetByInstanceId(id, out StoneInstance? back);
                select(back);
                SystemMessages.Refuse(Failed);
            }
        }
        finally
        {
            SetBusy(false);
        }
    }

    async Task BreakMany()
    {
        // The popup stores each tick at once, so the store already holds the choice that was just
        // confirmed.
        List<int> rarities = StoneAllDecompositionConfirmPopupUI.GetSelectedRaritiesFromPrefs();
        if (!Stones.Inventory.Any(stone => !stone.IsProtected && rarities.Contains((int)stone.CurrentRarity)))
        {
            SystemMessages.Refuse(NothingTicked);
            return;
        }
        SetBusy(true);
        using var wait = new SlowWait(SlowSeconds);
        try
        {
            int granted = await Stones.DisassembleBatchAsync(rarities);
            if (granted < 0)
                SystemMessages.Refuse(Failed);
            else
            {
                select(null);
                Give(granted);
            }
        }
        finally
        {
            // In a finally block, so the buttons are unlocked even when the request throws.
            SetBusy(false);
        }
    }

    void SetBusy(bool isBusy)
    {
        IsBusy = isBusy;
        changed();
    }

    static void Give(int shardCount)
    {
        // No reward popup opens for 0 shards, though the request still counts as a success.
        if (shardCount > 0)
            PopupCanvasManager.Instance.OpenRewardPopup([new(ItemIDType.StoneShard, shardCount)]);
    }
}
