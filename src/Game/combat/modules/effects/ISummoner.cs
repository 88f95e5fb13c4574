/// <summary>Keeps count of those whom it has called, and calls no more than it can lead.</summary>
public interface ISummoner
{
    bool CanSummonMore();
    void RegisterSummon(Enemy summoned);
}
