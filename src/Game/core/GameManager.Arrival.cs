/// <summary>What the hero meets when he comes into the camp.</summary>
public partial class GameManager
{
    public CampArrival Arrival => field ??= new(this);
    public LessonGateway Lessons => field ??= new(this);
    public LessonRecords LessonRecords => field ??= new(this);
    public FirstLessons FirstLessons => field ??= new(this);

    public void SkipTutorialAndStartPrison() => LessonRecords.Skip();

    public void QueueCommerceEquipmentReturn() => Arrival.Packages.QueueReturn();
}
