/// <summary>Stages that are long behind the player pay less. Game and server must count alike.</summary>
public static class OldStages
{
    /// <summary>How many of the cleared stages still pay in full.</summary>
    public const int FullyPaid = 5;
    public const float Scale = 0.5f;

    /// <param name="highest">The last stage that was cleared, counted from 0; -1 for none.</param>
    public static float ScaleOf(int stage, int highest) => stage > highest - FullyPaid ? 1 : Scale;

    /// <summary>
    /// For a stage that was chosen at the gate, where all are counted through. How old it is counts from the next one.
    /// </summary>
    /// <param name="next">The first stage that isn't cleared; once all are, the last one.</param>
    public static float ScaleAtGate(int stage, int next) => ScaleOf(stage, next - 1);
}
