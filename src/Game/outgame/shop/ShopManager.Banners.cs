/// <summary>The boards of prizes.</summary>
public partial class ShopManager
{
    public event Action? OnDimensionSummonConfigChanged
    {
        add => Banners.Changed += value;
        remove => Banners.Changed -= value;
    }

    public event Action? OnDimensionSummonProgressChanged
    {
        add => Banners.ProgressChanged += value;
        remove => Banners.ProgressChanged -= value;
    }

    public IReadOnlyList<DimensionBannerData> DimensionBanners => Banners.All;
    public bool DimensionSummonFetched => Banners.IsFetched;
    public bool DimensionSummonProgressFetched => Banners.IsProgressFetched;

    public Task RefreshDimensionSummonConfigAsync(bool forceRefresh) => Banners.Read(forceRefresh);

    public Task RefreshDimensionSummonProgressAsync() => Banners.ReadProgress();

    /// <param name="drawnIndices">All places that are empty now.</param>
    public void ApplyDimensionSummonProgress(string bannerId, List<int> drawnIndices) =>
        Banners.TakeProgress(bannerId, drawnIndices);

    public int GetDrawnCount(string? bannerId) => Banners.DrawnFrom(bannerId).Count;

    /// <summary>The first board of prizes, also when its last day is over; null while there is none.</summary>
    public DimensionBannerData? GetActiveDimensionBanner() =>
        Banners.All.FirstOrDefault(static banner => banner.Enabled);
}
