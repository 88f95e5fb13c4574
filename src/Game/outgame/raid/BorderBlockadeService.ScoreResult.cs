/// <summary>What a raid was worth.</summary>
public static partial class BorderBlockadeService
{
    public sealed class ScoreResult
    {
        public long damage, timeBonus, finalScore;
        public bool isNewRecord;
    }
}
