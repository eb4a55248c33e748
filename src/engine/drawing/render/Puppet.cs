using System.Numerics;

namespace Engine;

/// <summary>A model outside of every scene, posed anew for each figure that is drawn with it.</summary>
sealed class Puppet
{
    /// <summary>A part that a clip has made smaller is not meant to be seen.</summary>
    const float Hidden = .05f;

    readonly SceneObject _root;
    readonly Model _model;
    readonly ClipPlayer _player;

    public Puppet(string look)
    {
        _root = SceneObject.Detached(look);
        _model = _root.Add<Model>();
        _model.Src = look;
        _player = _root.Add<ClipPlayer>();
    }

    public ModelMesh Mesh => _model.Shape!.Mesh;

    public void Pose(string clip, float moment, Vector3 place, float turn, float size)
    {
        _root.Position = place;
        _root.Angles = new(0, turn, 0);
        _root.Scale = new(size);
        _player.Show(clip, moment);
    }

    /// <summary>Adds its parts as they are posed now.</summary>
    public void AddTo(Pieces pieces, int level)
    {
        for (int i = 0; i < _model.Nodes.Count; i++)
            if (_model.Nodes[i].Scale.X > Hidden)
                pieces.Add(Mesh, Mesh.Levels[level].Nodes[i], _model.Shape!.Unrest[i] * _model.Nodes[i].WorldMatrix, Finish.Plain);
    }
}
