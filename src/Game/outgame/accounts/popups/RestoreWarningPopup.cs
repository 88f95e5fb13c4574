/// <summary>Asks before another account takes the place of this one.</summary>
public sealed class RestoreWarningPopup : ConfirmPopupUI;
