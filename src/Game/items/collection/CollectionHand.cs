using Engine;
using OutGame.Backend;

/// <summary>Uses things of the collection or throws them away, once the player has said how many.</summary>
sealed class CollectionHand
{
    int _changing;

    /// <summary>Raised with an item whose count has changed.</summary>
    public event Action<ItemIDType>? ItemChanged;

    /// <summary>Raised when the batches of things that expire have changed.</summary>
    public event Action? BatchesChanged;
    public event Action? UsingChanged;

    /// <summary>Not raised for things that expire, since the rest of their batch stays chosen.</summary>
    public event Action? ThrownAway;

    /// <summary>While this is true, nothing else can be used.</summary>
    public bool IsUsing { get; private set; }

    /// <summary>While this is true, counts may change because of a use here.</summary>
    public bool IsBusy => _changing > 0;

    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    public void AskHowManyToUse(CollectionEntry entry)
    {
        if (entry.TimedBatchId is { } batch)
        {
            if (CountOf(batch) is > 0 and var some)
                Hub.OpenItemUsePopup(
                    entry.Item,
                    some,
                    count => UseBatch(batch, count, isThrownAway: false),
                    liveMaxProvider: () => CountOf(batch)
                );
            return;
        }
        if (ItemUses.Of(entry.Item) is not { } way)
            return;
        if (way.MostOf(entry.Id) is > 0 and var most)
            Hub.OpenItemUsePopup(
                entry.Item,
                most,
                count =>
                    UseOnce(() =>
                        Change(entry.Id, () => way.Use(entry.Id, count), way.IsUnheard, showsWheel: !way.IsAtOnce)
                    ),
                way.Step,
                () => way.MostOf(entry.Id)
            );
        else
            SystemMessages.Refuse(Game.Of<Texts>().Format("bag.too_few", way.Step), SystemMessages.ShortSeconds);
    }

    public void AskHowManyToThrow(CollectionEntry entry)
    {
        if (entry.TimedBatchId is { } batch)
        {
            if (CountOf(batch) is > 0 and var some)
                Hub.OpenDestroyItemPopup(entry.Item, some, count => UseBatch(batch, count, isThrownAway: true));
        }
        else if (ItemManager.Instance.GetItemCount(entry.Id) is > 0 and var most)
            Hub.OpenDestroyItemPopup(entry.Item, most, count => Throw(entry.Id, count).Watch("throwing away"));
    }

    static int CountOf(string batch) => TimedChocolateService.Find(batch)?.count ?? 0;

    async Task Throw(ItemIDType item, int count)
    {
        if (await Change(item, () => ThrownItems.Throw(item, count)))
            ThrownAway?.Invoke();
    }

    void UseBatch(string batch, int count, bool isThrownAway) =>
        UseOnce(async () =>
        {
            // Nothing else can be used until the batches are read anew, and the wheel says so.
            using var wait = new SlowWait(SlowWait.UsualSeconds);
            await Change(
                null,
                () => TimedChocolateService.UseAsync(count, batch, isThrownAway),
                static () => TimedChocolateService.HasPendingRequest
            );
            await TimedChocolateService.RefreshAsync();
            BatchesChanged?.Invoke();
        });

    void UseOnce(Func<Task> use)
    {
        if (!IsUsing)
            Run().Watch("using a thing");

        async Task Run()
        {
            SetUsing(true);
            try
            {
                await use();
            }
            finally
            {
                SetUsing(false);
            }
        }
    }

    void SetUsing(bool isUsing)
    {
        IsUsing = isUsing;
        UsingChanged?.Invoke();
    }

    /// <summary>Makes a change, and tells the player when it has failed.</summary>
    /// <param name="isUnheard">Whether it may have happened all the same, since the answer was lost.</param>
    async Task<bool> Change(
        ItemIDType? item,
        Func<Task<bool>> change,
        Func<bool>? isUnheard = null,
        bool showsWheel = true
    )
    {
        bool isDone = false;
        _changing++;
        using (new SlowWait(SlowWait.UsualSeconds, showsWheel))
            try
            {
                isDone = await change();
            }
            catch (Exception problem) when (problem is not OperationCanceledException)
            {
                Log.Error($"[Collection] {item} can't be changed", problem);
            }
            finally
            {
                _changing--;
            }
        if (!isDone)
            Refusals.TellUnpaid(isUnheard?.Invoke() == true ? null : "");
        else if (item is { } changed)
            ItemChanged?.Invoke(changed);
        return isDone;
    }
}
