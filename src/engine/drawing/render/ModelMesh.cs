using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A model on the graphics card. It is baked in the background from the moment this is made.</summary>
sealed unsafe class ModelMesh(ModelShape shape)
{
    // Leaves threads of the pool to whoever else waits for one.
    static readonly TaskFactory Bakers =
        new(new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default, Math.Max(1, Environment.ProcessorCount / 2)).ConcurrentScheduler);

    Task<BakedModel>? _baking = Background.Run(() => BakedModel.Of(shape), Bakers);

    public bool Baked => _baking?.IsCompleted ?? true;
    /// <summary>Whether the card has it, unless it cannot be baked.</summary>
    public bool Loaded => _baking == null;

    /// <summary>The card's name for its vertex array.</summary>
    public uint Format { get; private set; }
    public ModelLevel[] Levels { get; private set; } = [];
    public Bounds[] NodeBounds { get; private set; } = [];
    public GroundPatch Patch { get; private set; } = new([], [], 0, 0);

    /// <summary>Sends it to the card once it is baked, and tells whether it can be drawn.</summary>
    public bool Load(bool wait)
    {
        if (_baking == null || !wait && !Baked) return Format != 0;
        try { Send(_baking.GetAwaiter().GetResult()); }
        catch (Exception e) { Log.Error(e, $"models/{shape.Name}"); }
        _baking = null;
        return Format != 0;
    }

    void Send(BakedModel baked)
    {
        var gl = Gpu.Gl;
        Levels = baked.Levels;
        NodeBounds = baked.NodeBounds;
        Patch = baked.Patch;
        Format = gl.GenVertexArray();
        gl.BindVertexArray(Format);
        Gpu.Buffer<ModelVertex>(BufferTargetARB.ArrayBuffer, baked.Vertices);
        Gpu.Buffer<int>(BufferTargetARB.ElementArrayBuffer, baked.Indices);
        uint size = (uint)sizeof(ModelVertex);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, size, (void*)0);
        gl.VertexAttribPointer(1, 4, VertexAttribPointerType.Byte, true, size, (void*)12);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, size, (void*)16);
        gl.VertexAttribPointer(3, 4, VertexAttribPointerType.UnsignedByte, true, size, (void*)20);
        for (uint i = 0; i < 7; i++) gl.EnableVertexAttribArray(i);
        for (uint i = 4; i < 7; i++) gl.VertexAttribDivisor(i, 1);
    }
}
