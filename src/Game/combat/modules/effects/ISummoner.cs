/// <summary>Counts the enemies that it has summoned, and has a limit for them.</summary>
public interface ISummoner
{
    bool CanSummonMore();
    void RegisterSummon(Enemy summoned);
}
