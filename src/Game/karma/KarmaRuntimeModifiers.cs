/// <summary>What the karma of a run changes for its hero. Nothing, as long as there are no cards.</summary>
public static class KarmaRuntimeModifiers
{
    public static float GetDirectionalSkillDamageMultiplier(Direction direction) => 1;
    public static float GetDirectionalBasicAttackMultiplier(Direction direction) => 1;
}
