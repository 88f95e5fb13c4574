/// <summary>Asks before the missing stars of all easy stages are won at once.</summary>
public sealed class AllClearPopup : ConfirmPopupUI;
