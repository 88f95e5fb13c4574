/// <summary>All that is drawn by chance, from the payment to the show. Without it nothing can be drawn, and the shop's buttons for it are off.</summary>
public interface ISummons
{
    /// <summary>How many draws there were towards a sure piece and towards the week's. They stand in the save.</summary>
    event Action? CountersChanged;

    /// <summary>Shows what came, and tells a refusal.</summary>
    /// <returns>Whether something was drawn.</returns>
    Task<bool> DrawEquipment(int count);

    /// <inheritdoc cref="DrawEquipment"/>
    Task<bool> DrawHeroes(int count);

    /// <param name="isForAd">While the box rests.</param>
    /// <returns>What was in it; nothing when the server refuses, or nobody knows.</returns>
    Task<IReadOnlyList<RewardPopup.RewardItemData>> OpenFreeBox(bool isForAd);

    /// <summary>One of the week's pieces, for who has drawn often enough.</summary>
    /// <returns>Null when it is his, otherwise the server's reason.</returns>
    Task<string?> TakeWeeklyPiece(int itemId);

    void OpenPrizeBoard(DimensionBannerData banner);
}
