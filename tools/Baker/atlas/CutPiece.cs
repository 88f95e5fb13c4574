/// <summary>Pixels with their alpha multiplied in. X and Y are pixels from the origin of the picture.</summary>
/// <param name="Part">The number of the part that moves it, or -1.</param>
sealed record CutPiece(int Part, int X, int Y, int Width, int Height, byte[] Pixels)
{
    public static CutPiece Read(BinaryReader reader)
    {
        int part = reader.ReadInt32(),
            x = reader.ReadInt32(),
            y = reader.ReadInt32(),
            width = reader.ReadInt32(),
            height = reader.ReadInt32();
        return new CutPiece(part, x, y, width, height, reader.ReadBytes(width * height * 4));
    }

    public void Write(BinaryWriter writer)
    {
        writer.Write(Part);
        writer.Write(X);
        writer.Write(Y);
        writer.Write(Width);
        writer.Write(Height);
        writer.Write(Pixels);
    }
}
