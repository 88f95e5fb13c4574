/// <summary>Asks before all stars are won that are still missing on easy stages.</summary>
public sealed class AllClearPopup : ConfirmPopupUI;
