/// <summary>Asks before something is given up.</summary>
public sealed class GiveUpPopup : ConfirmPopupUI;
