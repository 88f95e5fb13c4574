/// <summary>Asks before a stone is broken up that would be missed.</summary>
public sealed class StoneDisassembleConfirmPopup : ConfirmPopupUI;
