/// <summary>What the hero meets when he comes into the camp.</summary>
public partial class GameManager
{
    public CampArrival Arrival => field ??= new(this);
    public LessonGateway Lessons => field ??= new(this);

    public void QueueCommerceEquipmentReturn() => Arrival.Packages.QueueReturn();
}
