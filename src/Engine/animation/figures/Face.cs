/*
 * Lists the faces that "face-" parts are matched to by name.
 */
namespace Engine;

public enum Face : byte
{
    Calm,
    Blink,
    Angry,
    Hurt,
}
