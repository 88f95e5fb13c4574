/// <summary>As seen by somebody who looks somewhere.</summary>
public enum LocalDirection
{
    Forward = 0,
    Back = 1,
    Left = 2,
    Right = 3,
}
