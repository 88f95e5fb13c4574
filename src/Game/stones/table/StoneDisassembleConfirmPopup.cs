/// <summary>Asks before a precious stone is broken up.</summary>
public sealed class StoneDisassembleConfirmPopup : ConfirmPopupUI;
