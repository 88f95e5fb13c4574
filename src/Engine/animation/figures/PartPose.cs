namespace Engine;

/// <summary>How far a part is from its place in the drawing: units, degrees clockwise and factors.</summary>
public struct PartPose
{
    public float X,
        Y,
        Turn,
        Wide,
        High,
        Alpha,
        Flash;

    public static PartPose Rest =>
        new()
        {
            Wide = 1,
            High = 1,
            Alpha = 1,
        };

    public static PartPose Blend(in PartPose from, in PartPose to, float part) =>
        new()
        {
            X = from.X + (to.X - from.X) * part,
            Y = from.Y + (to.Y - from.Y) * part,
            Turn = from.Turn + (to.Turn - from.Turn) * part,
            Wide = from.Wide + (to.Wide - from.Wide) * part,
            High = from.High + (to.High - from.High) * part,
            // Light is no movement: a blow flashes at once.
            Alpha = to.Alpha,
            Flash = to.Flash,
        };
}
