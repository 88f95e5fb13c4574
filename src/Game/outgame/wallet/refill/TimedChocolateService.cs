using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Lets the player eat chocolates. Some of them expire, and these come in batches. The server counts them all, and
/// decides how much satiety they give.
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

    /// <summary>Whether a request to eat was sent and never answered. It must be settled before any other.</summary>
    public static bool HasPendingRequest => Box.HasWaiting;

    /// <summary>The server's time in milliseconds since 1970; 0 until it has told the chocolates.</summary>
    public static long NowMs => Box.NowMs;

    /// <summary>The batches that haven't expired yet. The first one expires first.</summary>
    public static List<TimedChocolateBatch> ActiveBatches => Box.Fresh;

    public static int Count => Box.FreshCount;

    public static TimedChocolateBatch? Find(string id) => ActiveBatches.Find(batch => batch.batchId == id);

    /// <param name="milliseconds">Until it expires.</param>
    public static string FormatRemaining(long milliseconds) =>
        milliseconds <= 0
            ? Game.Of<Texts>().Get("UI_Expired_Name")
            : Game.Of<Texts>().Format("time.left", new TimeLeft(milliseconds));

    /// <summary>Takes over the chocolates from an answer about the inventory.</summary>
    public static void ApplyInventoryResponse(InventoryResponse response) => Box.Take(response);

    /// <summary>Settles a request that was never answered, and then reads the chocolates.</summary>
    public static async Task RefreshAsync()
    {
        if (AuthRuntimeContext.Uid.Length == 0)
            return;
        await Box.Use(null);
        await BackendClient.Ask(BackendClients.Inventory.GetInventoryAsync(forceRefresh: true, CancellationToken.None));
    }

    /// <summary>
    /// Eats chocolates. False if the server refuses or can't be reached, or if it had to settle an earlier request
    /// instead. Then the player may try again.
    /// </summary>
    /// <param name="batchId">The batch to eat from. By default, the one that expires first.</param>
    /// <param name="discard">Throws the chocolates away instead of eating them.</param>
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
