using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// Knows which names are taken. They lie on a board, where a player has one place: whoever takes another name leaves
/// his old one to others, and so does an account that is gone.
/// </summary>
static class TakenNames
{
    const string Names = "display_names";

    public static bool IsFree(Account account, string name)
    {
        (long first, long second) = PlaceOf(name);
        return account.Board(Names).IsFree(first, second);
    }

    public static void Take(Account account, string name)
    {
        (long first, long second) = PlaceOf(name);
        account.Board(Names).Put(first, second, "");
    }

    static (long First, long Second) PlaceOf(string name)
    {
        byte[] mark = SHA256.HashData(Encoding.UTF8.GetBytes(DisplayNames.Normalize(name)));
        return (
            BinaryPrimitives.ReadInt64LittleEndian(mark),
            BinaryPrimitives.ReadInt64LittleEndian(mark.AsSpan(sizeof(long)))
        );
    }
}
