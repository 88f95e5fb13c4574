/// <summary>The boards of prizes.</summary>
public sealed partial class GachaManager
{
    /// <summary>What a press for a draw leads to.</summary>
    public enum DimensionSummonPrecheck
    {
        Send = 0,

        /// <summary>An earlier draw was never answered: it is told now.</summary>
        RecoverPending = 1,

        /// <summary>The player has too few stones for certain, so the server needn't be asked.</summary>
        KnownShortage = 2,
    }

    /// <param name="hasKnownBalance">The stones on the screen are those that the server counts.</param>
    public static DimensionSummonPrecheck EvaluateDimensionSummonPrecheck(
        bool hasPendingRecovery,
        bool usesPickupCatalystCost,
        bool hasKnownBalance,
        int knownBalance,
        int roundCost
    )
    {
        if (hasPendingRecovery)
            return DimensionSummonPrecheck.RecoverPending;
        return usesPickupCatalystCost && hasKnownBalance && knownBalance < roundCost && roundCost > 0
            ? DimensionSummonPrecheck.KnownShortage
            : DimensionSummonPrecheck.Send;
    }

    public static bool HasPendingDimensionSummonRecovery(string bannerId) =>
        GachaPendingOpStore.HasPendingKey(PrizeDraws.Kind, bannerId);

    /// <summary>Null without an answer. The next draw from the same board then tells it, and costs nothing.</summary>
    /// <param name="skipProgressUpdate">
    /// True when the caller takes the prize off the board himself, once the player has seen it.
    /// </param>
    public Task<DimensionSummonDrawResultDto?> DrawDimensionSummonAsync(
        string bannerId,
        bool skipProgressUpdate,
        bool suppressLoadingSpinner
    ) => _prizes.Draw(bannerId, skipProgressUpdate, suppressLoadingSpinner);

    public static void ApplyDimensionSummonProgressFromResult(string bannerId, DimensionSummonDrawResultDto result) =>
        PrizeDraws.MoveBoard(bannerId, result);
}
