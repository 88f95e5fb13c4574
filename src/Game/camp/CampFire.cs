/// <summary>Whoever speaks to those around it chooses who goes next.</summary>
public sealed class CampFire : GridFeature, IInteractable
{
    public void Interact(Player player) => PopupCanvasManager.Instance?.OpenCharacterSelectPopup();
}
