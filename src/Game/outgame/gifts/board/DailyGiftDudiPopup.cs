/// <summary>The board with Dudi's gifts for new players.</summary>
public sealed class DailyGiftDudiPopup : DailyGiftPopup;
