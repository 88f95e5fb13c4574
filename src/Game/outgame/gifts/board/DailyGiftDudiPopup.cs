/// <summary>The same board for those who are new.</summary>
public sealed class DailyGiftDudiPopup : DailyGiftPopup;
