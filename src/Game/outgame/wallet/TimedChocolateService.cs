using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Chocolates, those that must be eaten in time among them. The server counts both, and says what they fill.
/// </summary>
public static class TimedChocolateService
{
    /// <summary>Raised when the chocolates have changed, and when a use begins or ends.</summary>
    public static event Action? Changed
    {
        add => Box.Changed += value;
        remove => Box.Changed -= value;
    }

    static TimedChocolates Box => Game.Own<TimedChocolates>();

    public static bool IsBusy => Box.IsBusy;

    /// <summary>Whether a use was sent and never answered. It goes before any other.</summary>
    public static bool HasPendingRequest => Box.HasWaiting;

    /// <summary>The server's time in milliseconds since 1970; 0 before it has told.</summary>
    public static long NowMs => Box.NowMs;

    /// <summary>The chocolates that can still be eaten, the most urgent first.</summary>
    public static List<TimedChocolateBatch> ActiveBatches => Box.Fresh;

    public static int Count => Box.FreshCount;

    public static TimedChocolateBatch? Find(string id) => ActiveBatches.Find(batch => batch.batchId == id);

    /// <param name="milliseconds">Until it expires.</param>
    public static string FormatRemaining(long milliseconds) =>
        milliseconds <= 0
            ? Game.Of<Texts>().Get("UI_Expired_Name")
            : Game.Of<Texts>().Format("time.left", new TimeLeft(milliseconds));

    /// <summary>Takes the chocolates that an answer about the inventory tells.</summary>
    public static void ApplyInventoryResponse(InventoryResponse response) => Box.Take(response);

    /// <summary>Sends what was never answered, then asks which there are.</summary>
    public static async Task RefreshAsync()
    {
        if (AuthRuntimeContext.Uid.Length == 0)
            return;
        await Box.Use(null);
        await BackendClient.Ask(BackendClients.Inventory.GetInventoryAsync(forceRefresh: true, CancellationToken.None));
    }

    /// <summary>
    /// Eats chocolates. False when they were not eaten: the server refuses, can't be reached, or had to hear of an
    /// earlier use first. Then the player may try again.
    /// </summary>
    /// <param name="batchId">The batch to eat from. Left out, the one that expires first.</param>
    /// <param name="discard">True throws the chocolates away.</param>
    public static async Task<bool> UseAsync(int count, string? batchId, bool discard) =>
        count > 0
        && await Box.Use(
            new()
            {
                count = count,
                batchId = batchId ?? "",
                mode =
                    discard ? "discard"
                    : string.IsNullOrEmpty(batchId) ? "auto"
                    : "batch",
                idempotencyKey = "chocolate:" + PurseCalls.NewKey,
            }
        );
}
