namespace Engine;

/// <summary>A moment of a clip. A plain value, so an afterimage is a copy of it.</summary>
public struct FigurePose
{
    /// <summary>Without a clip the figure stands as it was drawn.</summary>
    public Clip? Clip;
    public float Time;

    /// <summary>
    /// The moment of the clip before, from which the figure still moves over to this pose, and how much of that way is
    /// done, from 0 to 1.
    /// </summary>
    public Clip? From;
    public float FromTime,
        Arrived;

    /// <summary>Shown in place of the clip's own face.</summary>
    public Face? Face;

    internal readonly Face ShownFace => Face ?? Clip?.FaceAt(Time) ?? Engine.Face.Calm;

    internal readonly PartPose Of(int part)
    {
        PartPose now = Clip?.PoseOf(part, Time) ?? PartPose.Rest;
        return From is null || Arrived >= 1 ? now : PartPose.Blend(From.PoseOf(part, FromTime), now, Arrived);
    }
}
