/// <summary>Draws for tests. It notes what it is asked for.</summary>
sealed class ScriptedSummons : ISummons
{
    public event Action? CountersChanged;

    public List<string> Asked { get; } = [];
    /// <summary>
    /// While this is set, an answer is held back until the test completes it. The question is noted
    /// before that, so Asked already shows it.
    /// </summary>
    public TaskCompletionSource? Waits { get; set; }
    /// <summary>
    /// It is read after the wait, so it can still be set while a draw is pending. Null means
    /// success.
    /// </summary>
    public string? Refusal { get; set; }

    public async Task<bool> DrawEquipment(int count) => await Answer($"equipment {count}");
    public async Task<bool> DrawHeroes(int count) => await Answer($"heroes {count}");
    public async Task<IReadOnlyList<RewardPopup.RewardItemData>> OpenFreeBox(bool isForAd) => await Answer(isForAd ? "box for an ad" : "box") ? [new(ItemIDType.StarGem, 20)] : [];
    public async Task<string?> TakeWeeklyPiece(int itemId) => await Answer($"piece {itemId}") ? null : Refusal;
    /// <summary>
    /// This is only noted: neither Waits nor Refusal touches it.
    /// </summary>
    public void OpenPrizeBoard(DimensionBannerData banner) => Asked.Add($"board {banner.Name}");
    public void TellCounters() => CountersChanged?.Invoke();

    async Task<bool> Answer(string asked)
    {
        Asked.Add(asked);
        if (Waits is { } wait) await wait.Task;
        return Refusal is null;
    }
}
