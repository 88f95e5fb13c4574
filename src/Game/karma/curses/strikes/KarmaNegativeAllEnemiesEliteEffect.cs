/// <summary>
/// Sets its flag through the base class, while ForcesElites makes the elites.
/// </summary>
public sealed class KarmaNegativeAllEnemiesEliteEffect() : KarmaNegativeFlagEffect(KarmaNegativeFlag.AllEnemiesElite)
{
    public override bool ForcesElites => true;
}
