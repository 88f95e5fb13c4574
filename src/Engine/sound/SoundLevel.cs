namespace Engine;

/// <summary>
/// How loud a voice is on the left and on the right. It glides to each new level, or the voice would crack.
/// </summary>
struct SoundLevel
{
    float _leftGoal,
        _rightGoal;
    int _framesLeft;

    public float Left { get; private set; }
    public float Right { get; private set; }

    /// <summary>What each further frame adds while the level glides.</summary>
    public float LeftStep { get; private set; }
    public float RightStep { get; private set; }

    /// <summary>How many frames are left until it has arrived; 0 when it stands.</summary>
    public readonly int FramesLeft => _framesLeft;

    public readonly bool IsSilent => _framesLeft == 0 && Left == 0 && Right == 0;

    public readonly bool IsGoal(float left, float right) => left == _leftGoal && right == _rightGoal;

    /// <summary>Whether it comes out of silence or goes back there.</summary>
    public readonly bool IsCut(float left, float right) => left + right == 0 || _leftGoal + _rightGoal == 0;

    public void GlideTo(float left, float right, int frames)
    {
        _leftGoal = left;
        _rightGoal = right;
        _framesLeft = frames;
        LeftStep = (left - Left) / frames;
        RightStep = (right - Right) / frames;
    }

    /// <param name="frames">No more than are left of the glide.</param>
    public void Advance(int frames)
    {
        if (_framesLeft == 0)
            return;
        _framesLeft -= frames;
        Left += LeftStep * frames;
        Right += RightStep * frames;
        if (_framesLeft == 0)
            (Left, Right, LeftStep, RightStep) = (_leftGoal, _rightGoal, 0, 0);
    }
}
