/// <summary>Asks before a ticket is spent.</summary>
public sealed class SweepPopup : ConfirmPopupUI;
