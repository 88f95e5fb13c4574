/// <summary>The list of special modes: what there is to play besides the campaign.</summary>
public sealed class EventModePopupUI : PopupUI
{
    public required EventModePopupController controller;

    public EventModePopupController Controller => controller;

    protected override void OnOpen()
    {
        base.OnOpen();
        SaveLoadDataManager.Instance.SeenDungeons.See(SeenDungeons.All.Where(controller.IsModeUnlocked));
        FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.EventMode);
        controller.OnPopupOpened();
    }

    protected override void Shown() => controller.PlaySlotReveal();

    protected override void Dismissed() => controller.OnPopupClosed();
}
